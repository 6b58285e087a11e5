#include "../engine/world_test.h"
#include "foundation/net/zip_helper.h"

#include <zip.h>
using namespace game;

namespace {

struct Unzip : WorldTest {
    static std::string Archive(std::initializer_list<std::pair<const char*, const char*>> files) {
        IOAccess::WriteAllBytes("t.zip", "");
        zip_t* zip = zip_open(Files::Path("t.zip").c_str(), ZIP_TRUNCATE, nullptr);
        for (auto& [name, text] : files)
            if (text) zip_file_add(zip, name, zip_source_buffer(zip, text, strlen(text), 0), ZIP_FL_ENC_UTF_8);
            else zip_dir_add(zip, name, ZIP_FL_ENC_UTF_8);
        EXPECT_EQ(zip_close(zip), 0);
        return IOAccess::ReadAllBytes("t.zip").value_or("");
    }
    std::string out = Files::Path("out");
};
TEST_F(Unzip, WritesFilesButNothingOutsideItsFolder) {
    std::string zip = Archive({{"day/flights.txt", "LH1"}, {"day", nullptr}, {"desktop.ini", "x"}, {"../evil.txt", "x"}, {"b", "2"}});
    std::vector<std::string> written{out + "/day/flights.txt", out + "/b"};
    EXPECT_EQ(ZipHelper::UnzipFile(zip, out), written);
    EXPECT_EQ(ZipHelper::UnzipFile(zip, out), written);                  // over the old ones
    EXPECT_EQ(IOAccess::ReadAllBytes(written[0]), "LH1"); EXPECT_FALSE(IOAccess::FileExists("evil.txt"));
    EXPECT_FALSE(IOAccess::FileExists(out + "/desktop.ini"));
}
TEST_F(Unzip, TellsWhatItCannotDo) {
    std::string zip = Archive({{"a", "1"}});
    EXPECT_TRUE(ZipHelper::UnzipFile(zip, "  ")->empty()); EXPECT_TRUE(Logged("output folder"));
    EXPECT_FALSE(ZipHelper::UnzipFile("no archive", out));
    const size_t size = zip.rfind("PK\1\2") + 24;     // what it says about the file's size: nothing is unpacked to find out
    zip.replace(size, 4, "\xff\xff\xff\x7f", 4);
    EXPECT_FALSE(ZipHelper::UnzipFile(zip, out)); EXPECT_TRUE(Logged("too large"));
    zip = Archive({{"a", "1"}});
    IOAccess::WriteAllBytes("taken", "");
    EXPECT_FALSE(ZipHelper::UnzipFile(zip, Files::Path("taken"))); EXPECT_TRUE(Logged("taken"));
}

}  // namespace
