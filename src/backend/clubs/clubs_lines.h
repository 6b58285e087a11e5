#pragma once
#include "backend/clubs/clubs_catalogue.h"
#include "engine/net/socket_guest.h"
#include "foundation/singleton.h"

namespace game {

class LocalBackend;

// Who is connected to the clubs' service, what he still has to hear, and when the next made-up pilot does something. While nobody is
// connected nothing runs: what happened meanwhile is worked out when somebody looks.
class ClubsLines : public Singleton<ClubsLines> {
public:
    std::string MakeToken(const std::string& account, int64_t now);      // good for two days
    void Welcome(const std::shared_ptr<SocketGuest>& guest);             // tells him everything, or closes with 1002

    bool IsThere(const std::string& account) const { return m_guests.contains(account); }

    // Said once the call that it belongs to is stored, and never when it is undone. Who isn't there never hears it.
    template<class T> void Tell(const std::string& account, ENotificationType type, const T& notification, int64_t now) {
        if (IsThere(account)) m_unsaid.push_back({account, ToJson(Frame{int(type), Json(notification), now})});
    }
    void Expect(int64_t club, std::optional<int64_t> due, int64_t now);  // something happens in that club then; none: nothing any more

    std::shared_ptr<const ClubsCatalogue> Catalogue(const Titles& titles);
    const std::vector<ClubsCatalogue::Place>& MadeUpPlaces(int64_t now); // without any club that is kept
    WebRequest::Answer Refuse(int status, const char* why) const { return {status, ToJson(std::string(why))}; }
    Task<WebRequest::Answer> Answer(std::string url);                    // the queries over HTTP

private:
    friend Singleton<ClubsLines>;
    ClubsLines();
    static LocalBackend* Host();                      // none: the backend is elsewhere, and the clubs are, too
    void CallEnded(bool isStored);
    void WaitForNext();
    void GoOn();
    double Now() const { return m_now + Time::real - m_nowAt; }

    struct Frame { int notificationCode = 0; Json notification; int64_t createdAt = 0; FIELDS(notificationCode, notification, createdAt) };
    struct Token { std::string account; int64_t until = 0; };
    struct Unsaid { std::string account, frame; };
    std::map<std::string, Token> m_tokens;
    std::multimap<std::string, std::shared_ptr<SocketGuest>> m_guests;   // by account
    std::vector<Unsaid> m_unsaid;
    std::map<int64_t, int64_t> m_due;                 // by club
    double m_now = 0, m_nowAt = 0;                    // the service's time, and when that was
    std::shared_ptr<const ClubsCatalogue> m_catalogue;
    std::string m_language;
    std::vector<ClubsCatalogue::Place> m_places;
    int64_t m_placesAt = 0;
};

}  // namespace game
