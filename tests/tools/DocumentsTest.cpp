/*
 * Holds the documents to what the checkout contains. One walk over the folders gathers two
 * strings, the paths and the contents of the files; a table of patterns then finds names in each
 * document and says in which string, and between which characters, they must occur. A name that
 * isn't found fails without stopping the test, so one run tells of them all.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <sstream>

#include "Checkout.h"

namespace fs = std::filesystem;

static std::string Read(const fs::path& file) {
    return (std::stringstream() << std::ifstream(file).rdbuf()).str();
}

// Folders, files, scenes, tests, options, actions of scripts, names in the code, what the log says in
// Chinese. NAME, ID and FILE stand for any.
TEST(Documents, NameWhatIsThere) {
    // Each path stands between a slash and a line end, so "/build.sh\n" matches only a whole last
    // part. The two scripts at the top lie in none of the folders walked and are put in by hand.
    std::string files = "\n/play\n/test\n", texts;
    for (std::string folder : {"app", "content", "docs", "engine", "framework", "game", "tests", "tools"})
        for (auto& entry : fs::recursive_directory_iterator(InCheckout(folder))) {
            files += "/" + fs::relative(entry, InCheckout("")).string() + "\n";
            // The contents of docs stay out, or a document would prove its own words; its paths
            // still count.
            if (entry.is_regular_file() && folder != "docs") texts += Read(entry);
        }
    // A name that occurs only in a path counts as well.
    texts += files;
    struct Kind {
        std::regex names;
        std::string before, after;
        const std::string& in;
    };
    // The first group of each pattern is the name. "--scene Court" is looked for as
    // "/Court.scene\n" among the paths, "do Jump" as "Jump" in quotes among the contents.
    const std::vector<Kind> kinds{
        {std::regex(R"((?:^|[`( ])((?:app|content|engine|framework|game|tests|tools)/[\w./-]*\w))"), "/",
         "\n", files},
        {std::regex(
             R"(`([\w/]+\.(?:animator|asset|clip|cpp|h|json|mat|paint|play|prefab|sh|table|timeline))[`#/])"),
         "/", "\n", files},
        {std::regex(R"(\]\(([\w./-]+)[)#])"), "/", "\n", files},
        {std::regex(R"(--scene (\w+))"), "/", ".scene\n", files},
        {std::regex(R"(\./test (\w+))"), "", "", texts},
        {std::regex(R"([` ](--\w+))"), "", "", texts},
        {std::regex(R"(\bdo ([A-Z]\w+))"), "\"", "\"", texts},
        {std::regex(R"(`(\w*[a-z][A-Z]\w*))"), "", "", texts},
        {std::regex(R"(`\w+::(\w+))"), "", "", texts},
        {std::regex("`([\xE4-\xE9][^`]+)`"), "", "", texts}};
    const std::regex any("(^|/)(NAME|ID|FILE)([./]|$)");
    for (std::string document :
         {"README.md", "docs/architecture.md", "docs/content.md", "docs/texts.md", "docs/words.md"}) {
        std::string text = Read(InCheckout(document));
        for (auto& [names, before, after, in] : kinds)
            for (std::sregex_iterator found(text.begin(), text.end(), names), end; found != end; ++found)
                if (std::string name = (*found)[1]; !std::regex_search(name, any)) {
                    EXPECT_NE(in.find(before + name + after), in.npos) << document << " names " << name;
                }
    }
}
