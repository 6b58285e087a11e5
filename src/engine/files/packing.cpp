/*
 * Wraps libzip, zlib and OpenSSL so that the engine deals in plain strings of bytes. A ZipReader
 * holds the packed bytes and the open libzip archive together for its whole life; Size and Read go
 * by the position of a name in its list, which is also the entry's index in the archive. Inflate
 * and InflateRaw differ only in the frame they expect and share Unpack, which stops once the
 * output passes the limit. Reading and decoding that meet an error give none, not a part of the
 * result.
 */
#include "engine/files/files.h"
#include "engine/files/raw_deflate.h"

#include <algorithm>
#include <array>
#include <openssl/sha.h>
#include <zip.h>
#include <zlib.h>

namespace engine {

// ---- Zip ----------------------------------------------------------------------------------------------------------
ZipReader::ZipReader(std::string bytes) : bytes_(std::move(bytes)) {
    if (bytes_.empty()) return;                            // libzip would begin a new archive
    // The 0 leaves the buffer with us: libzip reads from bytes_ without a copy, so bytes_ must
    // stay unchanged as long as the archive is open.
    zip_source_t* source = zip_source_buffer_create(bytes_.data(), bytes_.size(), 0, nullptr);
    if (!source) return;
    zip_t* archive = zip_open_from_source(source, ZIP_RDONLY, nullptr);
    // Only a successful open takes over the source; after a failure it is still ours to free.
    if (!archive) { zip_source_free(source); return; }
    archive_ = archive;
    for (zip_int64_t i = 0; i < zip_get_num_entries(archive, 0); ++i) {
        const char* name = zip_get_name(archive, zip_uint64_t(i), 0);
        // An entry without a readable name still takes its place, or the indices after it would no
        // longer fit the archive.
        names_.push_back(name ? name : "");
    }
}
ZipReader::~ZipReader() { if (archive_) zip_discard(static_cast<zip_t*>(archive_)); }

uint64_t ZipReader::Size() const {                        // Read never gives more than the archive says here
    // Each entry counts for at most 4294967295, so that absurd sizes in a damaged archive can't
    // wrap the sum round to a small one.
    uint64_t sum = 0;
    zip_stat_t info;
    for (size_t i = 0; i < names_.size(); ++i)
        if (zip_stat_index(static_cast<zip_t*>(archive_), i, 0, &info) == 0 && info.valid & ZIP_STAT_SIZE)
            sum += std::min<uint64_t>(info.size, UINT32_MAX);
    return sum;
}
std::optional<std::string> ZipReader::Read(std::string_view name, size_t most) const {
    auto* archive = static_cast<zip_t*>(archive_);
    auto entry = std::find(names_.begin(), names_.end(), name);
    zip_stat_t info;
    if (!archive || entry == names_.end() || zip_stat_index(archive, zip_uint64_t(entry - names_.begin()), 0, &info)) return {};
    if (!(info.valid & ZIP_STAT_SIZE) || info.size > most) return {};
    zip_file_t* file = zip_fopen_index(archive, info.index, 0);
    if (!file) return {};
    // The archive says how long the file is, and may lie: believe only what can be read.
    std::string out;
    char part[1 << 16];
    // Once out holds info.size bytes the loop reads again: that read must give 0, and a longer
    // entry shows itself by going over, by one part at most.
    zip_int64_t got;
    while ((got = zip_fread(file, part, sizeof part)) > 0 && out.size() <= info.size) out.append(part, size_t(got));
    bool whole = got == 0 && out.size() == info.size;      // the checksum is tested at the end of the file
    whole &= zip_fclose(file) == 0;
    if (!whole) return {};
    return out;
}

std::string Zip(std::string_view name, std::string_view bytes) {
    zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    zip_source_keep(target);                               // closing the archive gives up its own hold
    zip_t* archive = zip_open_from_source(target, ZIP_TRUNCATE, nullptr);
    // libzip neither copies bytes nor takes them over; it reads and packs them only in zip_close,
    // while the caller's view is still there.
    zip_int64_t entry = zip_file_add(
        archive, std::string(name).c_str(), zip_source_buffer(archive, bytes.data(), bytes.size(), 0), ZIP_FL_ENC_UTF_8);
    zip_set_file_compression(archive, zip_uint64_t(entry), ZIP_CM_DEFLATE, 1);            // quick
    zip_close(archive);
    zip_stat_t info;
    // After the close the finished archive lies in target, which the hold kept above has saved
    // from being freed.
    zip_source_open(target);
    zip_source_stat(target, &info);
    std::string out(info.size, 0);
    zip_source_read(target, out.data(), out.size());
    zip_source_close(target);
    zip_source_free(target);
    return out;
}

// ---- Deflate --------------------------------------------------------------------------------------------------------
std::string Deflate(std::string_view bytes) {
    uLongf size = compressBound(bytes.size());
    std::string out(size, 0);
    compress(reinterpret_cast<Bytef*>(out.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size());
    out.resize(size);
    return out;
}
static std::optional<std::string> Unpack(std::string_view bytes, size_t most, int format) {
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
    // avail_in has 32 bits: a longer input would be cut short without notice.
    if (bytes.size() > UINT32_MAX || inflateInit2(&stream, format) != Z_OK) return {};
    std::string out;
    out.reserve(std::min(most, bytes.size() * 3));     // grown piece by piece it would be copied again and again
    char part[1 << 16];
    int state = Z_OK;
    // Z_OK means there is more to do. Input that breaks off ends in Z_BUF_ERROR, so only
    // Z_STREAM_END counts as success. The output may pass the limit by up to one part before the
    // loop stops.
    while (state == Z_OK && out.size() <= most) {
        stream.next_out = reinterpret_cast<Bytef*>(part);
        stream.avail_out = sizeof part;
        state = inflate(&stream, Z_NO_FLUSH);
        out.append(part, sizeof part - stream.avail_out);
    }
    inflateEnd(&stream);
    if (state != Z_STREAM_END || out.size() > most) return {};
    return out;
}
// zlib or gzip, by the first bytes
std::optional<std::string> Inflate(std::string_view bytes, size_t most) { return Unpack(bytes, most, MAX_WBITS + 32); }
// Negative window bits mean no header and no checksum at the end.
std::optional<std::string> InflateRaw(std::string_view bytes, size_t most) { return Unpack(bytes, most, -MAX_WBITS); }
std::string DeflateRaw(std::string_view bytes) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, -MAX_WBITS, 9, Z_DEFAULT_STRATEGY) != Z_OK) return {};
    std::string out(deflateBound(&stream, uLong(bytes.size())), 0);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(out.data());
    stream.avail_out = uInt(out.size());
    deflate(&stream, Z_FINISH);
    out.resize(stream.total_out);
    deflateEnd(&stream);
    return out;
}

// ---- Base64 and SHA-256 -----------------------------------------------------------------------------------------------
static constexpr char Digits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string Base64(std::string_view bytes) {
    std::string out;
    for (size_t i = 0; i < bytes.size(); i += 3) {
        auto byte = [&](size_t k) { return i + k < bytes.size() ? uint32_t(uint8_t(bytes[i + k])) : 0; };
        uint32_t three = byte(0) << 16 | byte(1) << 8 | byte(2);
        // A last group of n bytes gives n + 1 digits, and padding fills the rest: "M" is 77, so
        // three is 77 << 16, whose first digits are 19 and 16, and the result is "TQ==".
        for (size_t k = 0; k < 4; ++k) out += i + k <= bytes.size() ? Digits[three >> (18 - 6 * k) & 63] : '=';
    }
    return out;
}
std::optional<std::string> FromBase64(std::string_view text) {
    static const auto values = [] {
        std::array<int8_t, 256> v;
        v.fill(-1);
        for (int i = 0; i < 64; ++i) v[uint8_t(Digits[i])] = int8_t(i);
        return v;
    }();
    for (int i = 0; i < 2 && text.ends_with('='); ++i) text.remove_suffix(1);      // some senders leave the padding out
    // One digit left over holds 6 bits, too few for a byte.
    if (text.size() % 4 == 1) return {};
    std::string out;
    uint32_t bits = 0;
    int count = 0;
    for (char c : text) {
        int value = values[uint8_t(c)];
        if (value < 0) return {};
        bits = bits << 6 | uint32_t(value);
        // With "TQ", count is 6 after T; after Q bits is 19 << 6 | 16 = 1232 and count 12, so 1232
        // >> 4 = 77 goes out and 4 bits stay. Bits already used are cut off by the cast to char.
        if ((count += 6) >= 8) out += char(bits >> (count -= 8));
    }
    return out;
}
std::string Sha256(std::string_view bytes) {
    std::string hash(SHA256_DIGEST_LENGTH, 0);
    SHA256(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size(), reinterpret_cast<uint8_t*>(hash.data()));
    return hash;
}

}  // namespace engine
