// What tools/describe.py says about mistakes in headers. Classes that it understands are in ReflectTest.
#include <cstdio>

#include "engine/Files.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

/// What the tool writes for a header, or its complaint.
std::string Describe(const std::string& header, const std::string& source = {})
{
    // A new folder for every call, so no header or result of an earlier case is seen by the tool.
    const TemporaryFolder folder;
    Files::Replace(folder.path / "Card.h", header);
    // Always there, so that a header can include a reflected class from another folder.
    Files::Replace(folder.path / "other/Record.h", "struct Record {\n    REFLECTED(Record)\n};\n");
    if (!source.empty())
        Files::Replace(folder.path / "Card.cpp", source);
    // $PWD is noted before the change of folder, because the tool is found from where the tests
    // were started. The shell expands the star to what lies in the folder, which makes the names
    // in complaints relative. Complaints go to the error stream, which is led into the pipe.
    const std::string command = fmt::format("tool=$PWD/tools/describe.py; cd {} && $tool out module 1 * 2>&1", folder.path.string());
    // pclose also waits for the shell to end, so no process is left behind.
    std::unique_ptr<FILE, int (*)(FILE*)> pipe(popen(command.c_str(), "r"), &pclose);
    std::string output(1000, '\0');
    // fread returns when the tool has closed its output, or after 1000 bytes; a longer text is cut
    // off. The string is then shortened to what was read.
    output.resize(std::fread(output.data(), 1, output.size(), pipe.get()));
    // A silent tool has succeeded, and then the file it wrote is the answer.
    return output.empty() ? *Files::Read(folder.path / "out/module/Headers1.described.cpp") : output;
}

} // namespace

TEST(DescribeTest, MistakesNameFileAndLine)
{
    struct {
        std::string header;
        // If empty, no Card.cpp is written at all.
        std::string source;
        // This is compared with the whole output, so a second complaint or a missing line break
        // fails the case too.
        std::string complaint;
    } const cases[] = {
        {"struct Card {\n    REFLECTED(Crad)\n};\n", "", "Card.h:2: error: this does not stand in a class Crad\n"},
        {"template<class T>\nstruct Card {\n    REFLECTED(Card)\n};\n", "",
         "Card.h:3: error: a template needs REFLECTED_TEMPLATE, which names its fields\n"},
        {"struct Card { REFLECTED(Card)\n    int cost;\n};\n", "", "Card.h:1: error: REFLECTED needs a line of its own\n"},
        {"struct Card {\n    REFLECTED(Card)\n    KEY(\"c\") int cost, rank;\n};\n", "",
         "Card.h:3: error: two fields of Card go by \"c\"\n"},
        {"struct Card {\n    REFLECTED(Card)\n    ::Suit suit;\n};\n", "",
         "Card.h:3: error: a field can't begin with alignas or :: here, because ctags doesn't see it\n"},
        {"struct Card {\n    REFLECTED(Card)\n};\n\nstruct Joker : Card {\n};\n", "",
         "Card.h:5: error: Joker derives from Card, which is REFLECTED, and must be so itself\n"},
        {"#include \"other/Record.h\"\nstruct Card : Record {\n    TRANSIENT int cost;\n};\n", "",
         "Card.h:2: error: Card derives from Record, which is REFLECTED, and must be so itself\n"},
        {"struct Card {\n    REFLECTED(Card)\n    int cost;\n    TRANSIENT static int made;\n};\n", "",
         "Card.h:4: error: this marks nothing that can be described\n"},
        {"struct Card {\n    REFLECTED(Card)\n};\n", "int x;\n",
         "Card.cpp:1: error: the last line must be #include \"Card.described.h\"\n"},
    };
    // Lines count from 1. In the case with KEY, one mark covers both cost and rank, so the two
    // fields clash; in the one with Joker, the complaint names the line of the class, not that of
    // its base.
    for (const auto& [header, source, complaint] : cases)
        EXPECT_EQ(Describe(header, source), complaint);
}

TEST(DescribeTest, EnumerationsAreDescribedWhereTheyHaveAName)
{
    // Only Suit may appear. The first enumeration has no name to describe it by, and Mode belongs
    // to a template, so there is no single type to name. In the described name a dot follows the
    // namespace and a plus the enclosing class. The number 3 is not repeated, as the names alone
    // lead to the values.
    EXPECT_EQ(Describe("enum { Nameless };\n"
                       "template<class T>\nstruct Node {\n    enum class Mode { A };\n};\n"
                       "namespace cards\n{\nstruct Card {\n    enum class Suit : char { Hearts = 3, Spades };\n};\n}\n"),
              "// Written by describe.py.\n"
              "#include \"Card.h\"\n"
              "DESCRIBE_ENUMERATION(\"cards.Card+Suit\", cards::Card::Suit, VALUE(Hearts), VALUE(Spades))\n\n");
}
