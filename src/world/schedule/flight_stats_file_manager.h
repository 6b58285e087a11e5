#pragma once
#include "foundation/singleton.h"

namespace game {

// Sees to it that the flights of the next 24 hours are in the player's folder: four files of six hours each, from the content host.
class FlightStatsFileManager : public Singleton<FlightStatsFileManager> {
public:
    struct FileToParse {
        std::string filename;                          // the whole path
        bool isFallback = false;                       // of any day: its times are brought to today
        friend bool operator==(const FileToParse& a, const FileToParse& b) { return a.filename == b.filename; }
    };
    static constexpr const char *txtFormat = "txt", *zipFormat = "zip";
    static std::string LocalFlightStatsPath() { return Files::Path("FlightStats") + "/"; }
    static std::string UrlFlightStats();
    static std::string UrlFlightStatsFallback();

    // Calls back once all are there. When one can't be had it raises ErrorPopup instead, with a text for the player, who may try again.
    void CheckFlightStatsFiles(std::function<void()> onFlightStatsChecked);
    static inline Event<const std::string&> ErrorPopup;
    std::vector<FileToParse> GetFilesToParse() const { return m_filesToParse; }
    bool NeedDownloadNewFlightStats() const;           // the day has moved on since the last check

    // "FS2024_03_07_18.txt" holds what flies from 18:00 to 24:00 UTC.
    static std::string GetLastFlightStatsFilenameNeeded(const DateTime& dateTime);
    static std::vector<std::string> SystemDateToFlightStatsFilenames(const DateTime& dateTime, const std::string& fileFormat);
    static std::string ConvertFilename(const std::string& filename, const std::string& newFormat);
    static std::vector<std::string> ConvertFilenames(std::vector<std::string> filenames, const std::string& newFormat);
    static std::string GetFlightStatsHour(const std::string& filename);              // "18"
    static std::string GetFallbackFilename(const std::string& filename, const std::string& fileFormat);

private:
    Task<> Download(std::vector<std::string> missing, int check, std::function<void()> onFlightStatsChecked);
    Task<std::string> DownloadFlightStatsFile(std::string filename);     // why it failed; empty: it didn't
    void Finish(const std::function<void()>& onFlightStatsChecked);

    std::vector<FileToParse> m_filesToParse;
    std::string m_lastFileLoaded;
    bool m_initialized = false;
    int m_checks = 0;                                  // downloads of an earlier one no longer count
};

}  // namespace game
