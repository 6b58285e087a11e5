// `bench` runs all benchmarks, `bench flight` those with that word in their names; in some minutes, and with the exit status 1 where
// something costs more than it may. What it may cost stands in the name, or in the name of a counter: "2,000 widgets moved < 900 us".
//
// Each has a program of its own, so that none meets what another has left behind. Those whose names begin alike, up to ": ", share one:
// they have a long way to the same place.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <string>
#include <vector>
#include <unistd.h>

namespace {
using Time = benchmark::TimeUnit;

// Of "a page opens < 50 ms" it is 50; 0: nothing is said.
double Limit(const std::string& name) {
    const size_t sign = name.find("< ");
    return sign == name.npos ? 0 : std::atof(name.c_str() + sign + 2);
}
const char* UnitOf(const benchmark::BenchmarkReporter::Run& run) {
    return run.time_unit == Time::kSecond ? "s" : run.time_unit == Time::kMillisecond ? "ms" : run.time_unit == Time::kMicrosecond ? "us" : "ns";
}

class Reporter : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override { for (auto& run : runs) Tell(run); }

    std::vector<std::string> dear;                     // what costs more than it may

private:
    void Tell(const Run& run) {
        const std::string name = run.run_name.function_name + (run.run_name.args.empty() ? "" : "/" + run.run_name.args);
        if (run.error_occurred) return Object("            " + name + ": " + run.error_message);

        // What the game's own thread has worked: a busy machine makes it little longer.
        const double took = run.run_name.time_type.empty() ? run.GetAdjustedCPUTime() : run.GetAdjustedRealTime();
        char line[64];
        std::snprintf(line, sizeof line, "%9.*f %s  ", took < 10 ? 2 : took < 100 ? 1 : 0, took, UnitOf(run));
        std::string told = line + name;
        bool tooMuch = Limit(name) > 0 && took > Limit(name);
        for (auto& [what, counter] : run.counters) {
            std::snprintf(line, sizeof line, "%.4g", counter.value);
            told += "; " + what + ": " + line;
            tooMuch |= Limit(what) > 0 && counter.value > Limit(what);
        }
        if (tooMuch) Object(told); else std::cout << told << std::endl;
    }
    void Object(const std::string& what) {
        std::cout << what << "   <--" << std::endl;
        dear.push_back(what);
    }
};

std::vector<std::string> Lines(std::istream& text) {
    std::vector<std::string> lines;
    for (std::string line; std::getline(text, line);) lines.push_back(line);
    return lines;
}
std::string Quoted(const std::string& text) {          // for a regular expression within a shell's single quotes
    std::string quoted;
    for (char c : text) {
        if (std::strchr("\\^$.|?*+()[]{}", c)) quoted += '\\';
        quoted += c == '\'' ? std::string("'\\''") : std::string(1, c);
    }
    return quoted;
}

// The beginnings of names, each for a program of its own.
std::vector<std::string> Programs(const std::string& self, const std::string& word) {
    std::FILE* list = popen((self + " --benchmark_list_tests=true").c_str(), "r");
    std::vector<std::string> programs;
    for (char line[1000]; list && std::fgets(line, sizeof line, list);) {
        std::string name(line, std::strcspn(line, "\n"));
        if (name.find(word) == name.npos) continue;
        const size_t shared = name.find(": ");
        const std::string filter = '^' + Quoted(name.substr(0, shared)) + (shared == name.npos ? "$" : ": ");
        if (std::ranges::find(programs, filter) == programs.end()) programs.push_back(filter);
    }
    if (list) pclose(list);
    return programs;
}

int RunAll(const std::string& word) {
    const std::string self = std::filesystem::read_symlink("/proc/self/exe").string();
    const auto report = std::filesystem::temp_directory_path() / ("bench-" + std::to_string(getpid()));
    setenv("BENCH_REPORT", report.c_str(), 1);
    std::vector<std::string> dear;
#ifndef __OPTIMIZE__
    std::cout << "This is the developers' build: much of it takes several times as long as in the players'." << std::endl;
#endif
    for (auto& filter : Programs(self, word)) {
        const int status = std::system((self + " --benchmark_min_warmup_time=0.05 --benchmark_min_time=0.1 --benchmark_filter='" + filter + "' 2>/dev/null").c_str());
        std::ifstream told(report);
        for (auto& line : Lines(told)) dear.push_back(line);
        if (status != 0) dear.push_back("            " + filter + " broke off");
        std::filesystem::remove(report);
    }
    std::cout << (dear.empty() ? "\nNothing costs more than it may.\n" : "\nThis costs more than it may:\n");
    for (auto& line : dear) std::cout << line << '\n';
    return !dear.empty();
}
}  // namespace

int main(int argc, char** argv) {
    if (argc < 2 || argv[1][0] != '-') return RunAll(argc > 1 ? argv[1] : "");
    benchmark::Initialize(&argc, argv);
    Reporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
    if (const char* report = std::getenv("BENCH_REPORT")) {
        std::ofstream to(report);
        for (auto& line : reporter.dear) to << line << '\n';
    }
    return 0;
}
