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
    static std::string LocalFlightStatsPath();
    static std::string UrlFlightStats();
    static std::string UrlFlightStatsFallback();

    void CheckFlightStatsFiles(std::function<void()> onFlightStatsChecked);          // called once all are there
    std::vector<FileToParse> GetFilesToParse() const { return m_filesToParse; }
    bool NeedDownloadNewFlightStats() const;

    static std::string GetLastFlightStatsFilenameNeeded(const DateTime& dateTime);
    static std::vector<std::string> SystemDateToFlightStatsFilenames(const DateTime& dateTime, const std::string& fileFormat);
    static std::string ConvertFilename(const std::string& filename, const std::string& newFormat);
    static std::string GetFlightStatsHour(const std::string& filename);              // "18"
    static std::string GetFallbackFilename(const std::string& filename, const std::string& fileFormat);

private:
    std::vector<FileToParse> m_filesToParse;
    std::string m_lastFileLoaded;
    bool m_initialized = false;
    int DownloadCounter = 0;
    std::function<void()> OnFlightStatsFilesChecked;
};

}  // namespace game
