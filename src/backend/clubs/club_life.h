#pragma once
#include "backend/clubs/clubs_host.h"

namespace game {

// What the made-up members of a club do by themselves. Each thing is planned and done when its time comes, so an answer takes a while,
// those who sleep say nothing, and what happened while nobody looked is caught up with later.
class ClubLife {
public:
    ClubLife(ClubsHost& clubs, KeptClub& club) : m_clubs(clubs), m_club(club) {}
    void GoOn(int64_t from);                          // until now; from when on things happen that nobody has planned yet
    void Greet(int64_t newcomer);
    void Hear(int64_t speaker, const std::string& text);                 // somebody may answer
    // about what somebody did; in seconds
    void Talk(const std::string& topic, int64_t about, float chance, int soonest, int latest, int64_t who = 0);
    void Consider(int64_t request);                   // of somebody real, where officers are made up

private:
    using Topic = ClubsCatalogue::Topic;
    void Do(const ClubPlan& plan);
    void PlanWhatComesByItself(int64_t from);
    void PlanComingAndGoing(int64_t from);
    void PlanSometime(ClubDeed deed, float usual, int64_t from);         // rare things happen at any time, and soon or late
    bool Plans(ClubDeed deed) const { return std::ranges::find(m_club.plans, deed, &ClubPlan::deed) != m_club.plans.end(); }
    void Plan(ClubPlan plan) { m_club.plans.push_back(std::move(plan)); }

    const Topic* TopicOf(const std::string& text) const;
    const Topic* FindTopic(const std::string& name) const;
    std::vector<int64_t> Awake(int64_t at, int64_t but = 0) const;
    int64_t SpokenTo(const std::string& text, int64_t speaker) const;    // 0: nobody by name
    std::string ChooseLine(const std::string& kind, int count);          // its key; empty: all of them were said lately
    void Say(int64_t who, const std::string& line, int64_t to, int64_t at);
    void Answer(const Topic& topic, int64_t to, int64_t by, int64_t at, int soonest, int latest);

    void Chat(int64_t at);
    void LetSomebodyIn(int64_t at);
    void LetSomebodyLeave(int64_t at);
    void Decide(int64_t request, int64_t at);
    void EndSeason(int64_t at);

    ClubsHost& m_clubs;
    KeptClub& m_club;
};

}  // namespace game
