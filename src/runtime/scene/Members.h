#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <vector>

namespace Runtime {

// The children or components of an object. Whoever goes through them sees them as they were when he asked: in the
// loop, members may come, go and be destroyed.
template <class T>
class Members {
public:
    T* const* begin() const { return items ? items->data() : nullptr; }
    T* const* end() const { return begin() + size(); }
    size_t size() const { return items ? items->size() : 0; }
    bool empty() const { return size() == 0; }
    T* operator[](size_t index) const { return (*items)[index]; }
    T* front() const { return items->front(); }
    T* back() const { return items->back(); }

    int indexOf(const T* member) const {
        const auto found = std::find(begin(), end(), member);
        return found == end() ? -1 : static_cast<int>(found - begin());
    }

private:
    friend class SceneObject;
    friend class Lifecycle;

    void insert(T* member, size_t index) {
        std::vector<T*>& list = own();
        list.insert(list.begin() + static_cast<std::ptrdiff_t>(std::min(index, list.size())), member);
    }
    void append(T* member) { own().push_back(member); }
    void remove(const T* member) {
        if (indexOf(member) >= 0) std::erase(own(), member);
    }
    std::vector<T*>& own() {
        if (!items)
            items = std::make_shared<std::vector<T*>>();
        else if (items.use_count() > 1)
            items = std::make_shared<std::vector<T*>>(*items);
        return *items;
    }

    std::shared_ptr<std::vector<T*>> items;
};

}  // namespace Runtime
