#pragma once

#include <vector>

#include "runtime/base/Ref.h"
#include "runtime/scene/Component.h"

namespace Runtime {

class ScrollArea;
class SceneObject;
class Template;

// What the rows of a list have on their template's root.
struct ListRow {
    virtual ~ListRow() = default;
    virtual void reload(int index) = 0;
    virtual void hide() {}
};

// A long list in a scroll area that makes only the rows in view and uses them again. Foreign children of the content
// stay as they are, in front of the rows.
class RecyclingList : public Component {
public:
    int rows() const { return count; }
    void setRows(int rows);  // the content becomes rows × row size high
    void reload();           // fills every row in view anew
    float rowSize() const { return size; }

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onLateFrame() override;

private:
    struct Row {
        int index;  // −1: not in use
        Ref<SceneObject> object;
    };
    void show();
    void put(Row& row, int index);
    void release(Row& row);
    Row* rowOf(int index);

    Ref<ScrollArea> area;
    const Template* source = nullptr;
    float size = 100;
    int count = 0;
    std::vector<Row> made;
};

}  // namespace Runtime
