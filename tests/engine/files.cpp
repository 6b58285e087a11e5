/*
 * Runs the file layer against a real folder: plain files, packing and Base64, zip archives,
 * preferences, the claim on the folder, and assets loaded by path. Much of it feeds in damaged or
 * oversized data and expects an empty answer or a log entry, not a crash. Files::SetHome switches
 * the folder within a test, which makes the preferences be read again as after a new start. The
 * resource tests share a small content folder written by their fixture, and loading and releasing
 * beside the game need frames to pass before their results show.
 */
#include "engine/files/asset.h"
#include "world_test.h"

#include <sys/file.h>
#include <zip.h>
using namespace engine;

namespace {
struct FilesTest : WorldTest {};

TEST_F(FilesTest, WritesBesideAndNeverLeavesAFolder) {
    EXPECT_EQ(Files::Read("a/b.txt"), std::nullopt);
    // The folder a does not exist yet, so Write has to make it. The text begins with a UTF-8 byte
    // order mark, which ReadText leaves out below.
    EXPECT_TRUE(Files::Write("a/b.txt", "\xEF\xBB\xBFone"));
    EXPECT_TRUE(Files::Append("a/b.txt", " two"));
    EXPECT_EQ(Files::ReadText("a/b.txt"), "one two");
    // Nothing but the finished file may be listed, so a helper file used for writing must be gone
    // by now.
    EXPECT_EQ(Files::List("a"), std::vector<std::string>{"b.txt"});
    EXPECT_TRUE(Files::Rename("a/b.txt", "c"));
    EXPECT_FALSE(Files::Write("c/d", "a file is no folder"));
    EXPECT_TRUE(Logged("c/d"));
    EXPECT_EQ(Files::ReadText("c"), "one two");
    // Dots are resolved before the check: a/../b stays inside /x and is fine, while a path that
    // climbs out or is absolute gives an empty string.
    EXPECT_EQ(Files::Join("/x", "a/../b"), "/x/b");
    for (auto* bad : {"../b", "a/../../b", "/etc/passwd", ".."}) EXPECT_EQ(Files::Join("/x", bad), "") << bad;
}

TEST_F(FilesTest, PacksAndRefusesDamage) {
    std::string text(100000, 'x');
    EXPECT_LT(Deflate(text).size(), 1000u);
    EXPECT_EQ(Inflate(Deflate(text)), text);
    EXPECT_EQ(Inflate(Deflate("")), "");
    // The limit is one byte less than the text has, so the result is refused as a whole and not
    // cut short.
    EXPECT_EQ(Inflate(Deflate(text), 99999), std::nullopt);
    EXPECT_EQ(Inflate(Deflate(text).substr(0, 50)), std::nullopt);
    // Lengths from 0 to 4 go through each kind of padding: none, two signs for one spare byte, one
    // sign for two.
    for (std::string s : {"", "a", "ab", "abc", "\xff\xfe\xfd\xfc"}) EXPECT_EQ(FromBase64(Base64(s)), s);
    EXPECT_EQ(Base64("fly!"), "Zmx5IQ==");
    EXPECT_EQ(FromBase64("Zmx5IQ"), "fly!");
    // Five characters leave a last one with only 6 bits, too few for a byte; the others have
    // padding in the middle and a space.
    for (auto* bad : {"Zmx5I", "Zm=5", "Zm x"}) EXPECT_EQ(FromBase64(bad), std::nullopt) << bad;
    EXPECT_EQ(Base64(Sha256("abc")), "ungWv48Bz+pBQUDeXa4iI7ADYaOWF3qctBD/YfIAFa0=");
}

TEST_F(FilesTest, ReadsAZipAndNotMoreThanAllowed) {
    Files::Write("x", "");
    zip_t* zip = zip_open(Files::Path("t.zip").c_str(), ZIP_CREATE, nullptr);
    // libzip reads the buffers only in zip_close, and the 0 passed as the last argument of
    // zip_source_buffer leaves them with the caller, so big must live until then.
    std::string big(5000, 'b');
    for (auto& [name, content] : {std::pair<const char*, std::string_view>{"big.txt", big}, {"dir/small", "s"}})
        zip_file_add(zip, name, zip_source_buffer(zip, content.data(), content.size(), 0), 0);
    // Index 1 is dir/small. It is stored without compression, so the reader meets both a stored
    // entry and one with the default method.
    zip_set_file_compression(zip, 1, ZIP_CM_STORE, 0);
    ASSERT_EQ(zip_close(zip), 0);

    std::string bytes = *Files::Read("t.zip");
    ZipReader good(bytes);
    EXPECT_EQ(good.Names(), (std::vector<std::string>{"big.txt", "dir/small"}));
    EXPECT_EQ(good.Read("big.txt"), big);
    EXPECT_EQ(good.Read("dir/small"), "s");
    EXPECT_EQ(good.Read("big.txt", 4999), std::nullopt);
    EXPECT_EQ(good.Read("none"), std::nullopt);
    for (size_t i = 0; i < bytes.size(); ++i) {           // no single damaged byte may crash it or go through unseen
        std::string damaged = bytes;
        // Inverting all eight bits makes sure that the byte really differs.
        damaged[i] = char(~damaged[i]);
        ZipReader reader(damaged);
        // A damaged byte may lie where big.txt does not need it, so an answer is allowed, but it
        // must be the right one.
        if (auto text = reader.Read("big.txt")) EXPECT_EQ(text, big) << i;
    }
    EXPECT_FALSE(ZipReader("").Valid());
}

// ---- preferences ------------------------------------------------------------------------------------------------------
TEST_F(FilesTest, PreferencesOutliveTheGameAndDamage) {
    Preferences::SetInt("level", 7);
    Preferences::SetFloat("volume", 0.1f);
    Preferences::SetString("", "any text is a key");
    // The key holds a byte that is no valid UTF-8, quotes and a line break, and the value is such
    // a byte alone. Both must come back unchanged from the file.
    Preferences::SetString("bad \xff \"key\"\n", "\xff");
    EXPECT_EQ(Preferences::GetInt("level"), 7);
    // A value of another kind counts as absent: level holds a whole number, so asking for a string
    // gives the fallback.
    EXPECT_EQ(Preferences::GetString("level", "other kind"), "other kind");
    EXPECT_EQ(Preferences::GetInt("", -1), -1);
    const std::string home = Files::Home();
    Files::SetHome(home + "/other");                      // as a new start would: everything is read again
    EXPECT_FALSE(Preferences::Has("level"));
    Files::SetHome(home);
    // Compared exactly, so the written form of 0.1f must lead back to the same float.
    EXPECT_EQ(Preferences::GetFloat("volume"), 0.1f);
    EXPECT_EQ(Preferences::GetString(""), "any text is a key");
    EXPECT_EQ(Preferences::GetString("bad \xff \"key\"\n"), "\xff");
    Preferences::Delete("level");
    EXPECT_EQ(Preferences::GetInt("level", 3), 3);
    EXPECT_FALSE(Preferences::Has("level"));

    Files::SetHome(home + "/other");
    Files::Write("preferences.json", "{\"half\": ");
    Files::SetHome(home);
    // This read under the first folder makes the preferences let go of the other one, so the next
    // question there meets the damaged file.
    Preferences::Has("");
    Files::SetHome(home + "/other");
    EXPECT_FALSE(Preferences::Has("half"));
    EXPECT_TRUE(Logged("preferences-damaged-1.json"));
    Preferences::SetInt("new", 1);
    Preferences::Save();
    // The damaged file was set aside under a new name, and saving fresh preferences leaves its
    // content alone.
    EXPECT_EQ(Files::Read("preferences-damaged-1.json"), "{\"half\": ");
}

TEST_F(FilesTest, PreferencesAreSavedSoonByThemselves) {
    Preferences::SetInt("level", 7);
    // Waits for at least 30 seconds in steps of a millisecond, and ends as soon as the file is
    // there. It is read at once, so it must appear with its full content.
    for (int i = 0; i < 30000 && !Files::Exists("preferences.json"); ++i) usleep(1000);
    EXPECT_EQ(Files::Read("preferences.json"), "{\"level\":7}");
}
TEST_F(FilesTest, OnlyOneGameGetsTheFolder) {
    EXPECT_EQ(Files::ClaimHome(), Files::Claim::Ours);
    EXPECT_EQ(Files::ClaimHome(), Files::Claim::Ours);                   // again is fine
    // A flock belongs to the opened file and not to its name. Renamed over "running", this file
    // brings its lock along, and ClaimHome meets a lock that its own earlier claim does not cover.
    int other = open(Files::Path("other").c_str(), O_RDWR | O_CREAT, 0644);
    ASSERT_EQ(flock(other, LOCK_EX), 0);
    Files::Rename("other", "running");
    EXPECT_EQ(Files::ClaimHome(), Files::Claim::Taken);
    close(other);
    // No folder can be made under /proc, so this fails for another reason than a lock.
    Files::SetHome("/proc/none");
    EXPECT_EQ(Files::ClaimHome(), Files::Claim::Unwritable);
}

// ---- resources ------------------------------------------------------------------------------------------------------
struct Tune : DataAsset { std::string title = "none"; std::vector<std::shared_ptr<Tune>> next; FIELDS(title, next) };
struct LoudTune : Tune { int volume = 5; FIELDS(BASE(Tune), volume) };
struct Wave : Asset { std::string text; };
DATA_ASSET(Tune)
DATA_ASSET(LoudTune)
ASSET_KIND(Wave, "wav txt", [](const std::string& file, std::string_view) -> std::shared_ptr<Asset> {
    auto wave = std::make_shared<Wave>();
    wave->text = *Files::ReadText(file);
    // Null tells Resources that the file could not be loaded; the text "broken" triggers it for
    // the tests.
    return wave->text == "broken" ? nullptr : wave;
})

struct ResourcesTest : WorldTest {
    ResourcesTest() {
        Resources::AddFolder(Files::Path("content"));
        auto put = [](const char* name, const char* text) { Files::Write(std::string("content/") + name, text); };
        // The comment and the trailing commas are on purpose, as data files may have both.
        // References name a path without its ending.
        put("Tunes/b.json", R"({"title": "B", /* later */ "next": ["Tunes/a",],})");
        put("Tunes/a.json", R"({"type": "LoudTune", "title": "A", "volume": 9})");
        put("Waves/w.txt", "w");
        put("Waves/broken.wav", "broken");
        put("UI/Outer.json", R"({"children": [{"template": "UI/Inner", "name": "in"}]})");
        put("UI/Inner.json", R"({"active": false})");
        put("UI/Snake.json", R"({"children": [{"template": "UI/Snake"}]})");
    }
    // Assets outlive a test in the shared store, so they are released here, with two frames for
    // the work that is spread over them.
    ~ResourcesTest() override { Resources::ReleaseUnused(); Frames(2); }
};
TEST_F(ResourcesTest, SharesOneObjectPerPathAndKnowsItsClass) {
    auto b = Resources::Load<Tune>("Tunes/b");
    ASSERT_TRUE(b && b->next.size() == 1);
    EXPECT_EQ(b->name, "b");
    // Tunes/a was loaded through the reference in b. Its "type" made it a LoudTune, and asking by
    // path gives the very same object.
    EXPECT_EQ(b->next[0], Resources::Load<LoudTune>("Tunes/a"));
    EXPECT_EQ(Resources::Load<LoudTune>("Tunes/a")->volume, 9);
    EXPECT_EQ(Resources::LoadAll<Tune>("Tunes").size(), 2u);
    EXPECT_EQ(Resources::Load<Wave>("Tunes/b"), nullptr);
    EXPECT_EQ(Resources::Load<Wave>("Waves/none"), nullptr);
    EXPECT_EQ(Resources::Load<Wave>("Waves/broken"), nullptr);
    EXPECT_TRUE(Resources::Exists("Waves/w"));
    EXPECT_FALSE(Resources::Exists("Waves/v"));
}
TEST_F(ResourcesTest, ReportsWhatIsWrongInADataFile) {
    auto put = [](const char* name, const char* text) { Files::Write(std::string("content/Bad/") + name, text); };
    put("circle.json", R"({"next": ["Bad/circle"]})");
    put("half.json", "{\n\"title\":");
    put("typo.json", R"({"titel": "x"})");
    put("class.json", R"({"type": "Tuna"})");
    // While the file is being read its own path is not yet available, so the reference is logged
    // as missing and the outer object still loads.
    EXPECT_TRUE(Resources::Load<Tune>("Bad/circle"));
    EXPECT_TRUE(Logged("circle.json:1: no such asset: Bad/circle"));
    EXPECT_FALSE(Resources::Load<Tune>("Bad/half"));
    EXPECT_TRUE(Logged("half.json:2: a value is missing"));
    EXPECT_TRUE(Resources::Load<Tune>("Bad/typo"));
    EXPECT_TRUE(Logged("typo.json:1: Tune has no field \"titel\""));
    EXPECT_FALSE(Resources::Load<Tune>("Bad/class"));
    EXPECT_TRUE(Logged("class.json:1: unknown class \"Tuna\""));
    std::map<std::string, std::string> record;
    // Read fills a plain record without creating an asset, so the field that Tune does not know is
    // an ordinary key here.
    EXPECT_TRUE(Resources::Read("Bad/typo", record));
    EXPECT_EQ(record["titel"], "x");
    EXPECT_FALSE(Resources::Read("Bad/none", record));
}
TEST_F(ResourcesTest, TwoClassesOfDataCannotShareAName) {
    struct OtherTune : DataAsset {};
    // This factory gives null. If the second class took over the name, the Load below would fail.
    Resources::AddDataClass("Tune", typeid(OtherTune), [] { return std::shared_ptr<DataAsset>(); }, detail::RecordOf<Tune>);
    EXPECT_TRUE(Logged("two classes of data are called Tune"));
    EXPECT_TRUE(Resources::Load<Tune>("Tunes/b"));
}
TEST_F(ResourcesTest, LoadsBesideTheGameAndReleases) {
    std::shared_ptr<Wave> got;
    // The target is a parameter because a coroutine copies its parameters into its frame, while
    // captures stay in the lambda object.
    auto load = [](std::shared_ptr<Wave>* to) -> Task<> { *to = co_await Resources::LoadAsync<Wave>("Waves/w"); };
    load(&got);
    EXPECT_FALSE(got);
    while (!got) Frames(1);
    Ref<Wave> seen = got.get();
    EXPECT_EQ(Resources::Load<Wave>("Waves/w"), got);
    got = nullptr;
    EXPECT_TRUE(seen);                                    // kept for the next one who asks
    auto released = Resources::ReleaseUnused();
    EXPECT_FALSE(released.Finished());
    while (!released.Finished()) Frames(1);                // a little in each
    EXPECT_FALSE(seen);

    auto held = Resources::Load<Wave>("Waves/w");
    // Release destroys the asset although held still points to it. The shared pointer keeps the
    // memory, so Alive can be asked and the new object cannot get the same address.
    Resources::Release(held);
    EXPECT_FALSE(held->Alive());
    EXPECT_NE(Resources::Load<Wave>("Waves/w"), held);
}
TEST_F(ResourcesTest, ManyThreadsGetTheSameObject) {
    std::vector<Task<std::shared_ptr<Tune>>> all;
    // Fifty loads beside the game race with the direct Load below for a path that may not be
    // loaded yet.
    for (int i = 0; i < 50; ++i) all.push_back(Resources::LoadAsync<Tune>("Tunes/b"));
    auto first = Resources::Load<Tune>("Tunes/b");
    auto same = [](std::vector<Task<std::shared_ptr<Tune>>> all, std::shared_ptr<Tune> first) -> Task<int> {
        int count = 0;
        for (auto& task : all) if (co_await task == first) ++count;
        co_return count;
    };
    auto count = same(all, first);
    while (!count.Finished()) Frames(1);
    EXPECT_EQ(*count.Result(), 50);
}
TEST_F(ResourcesTest, FindsTemplatesByPath) {
    Node& outer = Instantiate(*FindTemplate("UI/Outer"));
    // The child has its name from Outer and its inactive state from Inner, so both templates were
    // merged.
    EXPECT_FALSE(outer.Find("in")->ActiveSelf());
    EXPECT_FALSE(FindTemplate("UI/None"));
    FindTemplate("UI/Snake");                             // holds itself
    EXPECT_TRUE(Logged("UI/Snake"));
}
}  // namespace
