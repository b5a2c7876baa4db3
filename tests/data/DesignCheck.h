/*
 * Loads the sheets from the assets before a test and turns the problems found in them into
 * failures after it. A test walks a sheet with each(), which keeps `place` up to date, and calls
 * expect() and its relatives, which put that place before their text. Problems gather in one list,
 * so a single run shows them all instead of stopping at the first.
 */
#pragma once

#include <gtest/gtest.h>

#include <deque>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "data/DataProvider.h"
#include "runtime/base/Files.h"
#include "runtime/base/Text.h"

// The shipped design data as the game loads it. Every problem names its place: sheet and row, or a record.
class DesignData : public testing::Test {
protected:
    DesignData() {
        data->eachSheet([this]<class T>(std::string_view name, std::deque<T>&) {
            data->LoadXml<T>(Runtime::Files::readText(DataProvider::GetConfigFilePath(KORVATH_ASSETS, name)));
        });
        terms = firstColumn("terms.tsv");
        pictures = firstColumn("design/icons.tsv");
        sounds = firstColumn("design/sounds.tsv");
    }

    // GoogleTest calls this even after a fatal assertion in the test, so problems gathered up to
    // then still get reported.
    void TearDown() override {
        for (const std::string& problem : problems) ADD_FAILURE() << problem;
    }

    // Every row of a sheet, with a name for it.
    template <class T, class Check>
    void each(std::string_view sheet, std::deque<T>& rows, Check check) {
        for (size_t i = 0; i < rows.size(); ++i) {
            // The place outlives the walk. A check made outside each() has to set it first, or its
            // problem would name the last row visited.
            place = Runtime::format("{0}, row {1}", sheet, i + 1);
            check(rows[i], static_cast<int>(i + 1));
        }
    }
    // A failed check doesn't stop the caller, so code after it must cope with the bad value.
    void expect(bool holds, std::string_view problem) {
        if (!holds) problems.push_back(place + ": " + std::string(problem));
    }
    void expectTerm(const std::string& term) { expect(terms.contains(term), "there is no text \"" + term + "\""); }
    void expectPicture(const std::string& name) { expect(pictures.contains(name), "there is no picture " + name); }

    const std::unique_ptr<DataProvider> data = std::make_unique<DataProvider>();
    std::set<std::string> terms, pictures, sounds;
    std::string place;
    std::vector<std::string> problems;

private:
    static std::set<std::string> firstColumn(const std::string& file) {
        // The text needs a name of its own, since the lines below are views into it.
        const std::string table = Runtime::Files::readText(KORVATH_ASSETS "/" + file);
        std::set<std::string> names;
        for (const std::string_view line : Runtime::split(table, '\n'))
            if (!line.empty() && line[0] != '#') names.emplace(Runtime::split(line, '\t')[0]);
        return names;
    }
};
