#include "../engine/world_test.h"
#include "foundation/scene_http.h"
using namespace game;

namespace {

struct Search : HttpRequest {
    OrderedMap<std::string, Arg> fields;
    std::string Url() const override { return "https://clubs.example/search"; }
    OrderedMap<std::string, Arg> GetFields() const override { return fields; }
};
TEST(Http, PutsFieldsIntoTheAddressOrTheForm) {
    Search search;
    EXPECT_EQ(search.AsGetRequest().url, "https://clubs.example/search?");
    search.fields = {{"a", 1}, {"b", "x y"}, {"none", {}}};
    EXPECT_EQ(search.AsGetRequest().url, "https://clubs.example/search?a=1&b=x%20y&none=");
    EXPECT_EQ(search.AsHeadRequest().method, "HEAD");
    auto post = search.AsPostRequest();
    EXPECT_EQ(post.url, "https://clubs.example/search"); EXPECT_EQ(post.method, "POST");
    ASSERT_EQ(post.form.size(), 3u); EXPECT_EQ(post.form[1].name, "b"); EXPECT_EQ(post.form[1].value, "x y");
}

}  // namespace
