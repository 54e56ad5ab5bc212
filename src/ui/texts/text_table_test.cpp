/*
 * Feeds one small file through Read and compares both results: the texts that Find returns and the
 * problem lines. The cases share a single table, so an added input line shifts the line numbers
 * expected below.
 */
#include "ui/texts/text_table.h"

#include <gtest/gtest.h>

#include "base/records/problems.h"

TEST(TextTable, ReadsLinesOfKeysAndValues) {
    TextTable table;
    Problems problems;
    // The first line starts with a UTF-8 byte-order mark, and the first two end in CRLF; neither
    // may leak into a key or text.
    table.Read(
        "\xEF\xBB\xBF# names\r\n"
        "   ball.name = Red ball \r\n"
        "\n"
        " \t \n"
        "ball.text = The ${ball.name}\\nrolls ${far}: a = b\n"
        "nested = ${ball.text}\n"
        "long = one \\\n"
        "# between\n"
        "    two\n"
        "no text\n"
        "ball.name=Blue ball\n"
        "open = ${ball.name\n"
        "last = one \\",
        "base.txt", problems);
    // Filling goes one level deep: `nested` receives ball.text as written, so the ${ball.name}
    // inside it stays.
    const std::pair<const char*, const char*> texts[] = {{"ball.name", "Blue ball"},
                                                         {"ball.text", "The Blue ball\nrolls ${far}: a = b"},
                                                         {"nested", "The ${ball.name}\nrolls ${far}: a = b"},
                                                         {"long", "one two"},
                                                         {"open", "${ball.name"}};
    for (const auto& [key, text] : texts) {
        ASSERT_TRUE(table.Find(key)) << key;
        EXPECT_EQ(*table.Find(key), text);
    }
    EXPECT_EQ(table.Find("ball"), nullptr);
    EXPECT_EQ(problems.Lines(), (std::vector<std::string>{"base.txt:10: Invalid property: no text",
                                                          "base.txt:11: 'ball.name' is also in base.txt:2",
                                                          "base.txt:13: Nothing follows the last line: last = one "}));
}
