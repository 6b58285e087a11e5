#pragma once
#include "engine/ui/blocks.h"
#include "ui/ui_content.h"

namespace game {

class RW_FlightActivity;

// A key of the home page that leads to a feature, and tells what is new there. On the block "Tile" or "WideTile".
class BaseHomeTile : public Component {
public:
    virtual void UpdateButtonValues() {}               // each time the home page appears
protected:
    void OnStart() override;                           // binds the key
    virtual void Open() = 0;
    void Leave();                                      // the home page hides, for the other one
    void SetNews(const std::string& text);
    void SetBadge(int count);
    void SetCount(const std::string& text);            // on a CountTile
    void SetCount(int his, size_t all);
    Ref<UIContent> m_parentContent;
    FIELDS(m_parentContent)
};

class ContractsTile : public BaseHomeTile {            // the map, with the player's own contracts
public:
    void UpdateButtonValues() override;
protected:
    void OnCreate() override;
    void Open() override;
};

// Live events: the one that the player is in, or the most important one. Who can't take part yet sees other airlines in its place.
class LiveOpsEventHomeTile : public BaseHomeTile {
public:
    void UpdateButtonValues() override;
    void Ask();                                        // the server which there are
protected:
    void OnCreate() override;
    void OnEnable() override { Live(); }
    void OnDisable() override { m_live.Kill(); }
    void Open() override;
private:
    Task<> ShowPicture(std::string path);
    void ShowHowMany();                                // run now
    void MakeRoomForTime();
    void Live();                                       // its light blinks, the number nods, and prizes take turns with the event's name
    void TellPrizes(bool on);
    Tween m_live;
    bool m_asks = false;
    std::string m_shown;                               // that picture
    Ref<Label> m_time;                                 // until it ends, and the player's place
    Ref<Image> m_picture;                              // these may be missing
    Ref<Graphic> m_light;
    Ref<Label> m_prizes;
    Ref<Node> m_loading;                               // while he knows of none yet
    Ref<Node> m_before;                                // what is there until events are
    FIELDS(m_time, m_picture, m_light, m_prizes, m_loading, m_before)
};

class OtherAirlinesTile : public BaseHomeTile {        // the map, with flights for others
public:
    static std::vector<std::shared_ptr<RW_FlightActivity>> ToFly();      // those that its map shows
    void UpdateButtonValues() override;
protected:
    void OnCreate() override;
    void Open() override;
};

class HangarTile : public BaseHomeTile {               // all airplanes
public:
    void UpdateButtonValues() override;
protected:
    void OnCreate() override;
    void Open() override;
};

class LicensesTile : public BaseHomeTile {             // the exams of the chosen airplane
public:
    void UpdateButtonValues() override;
protected:
    void OnCreate() override;
    void Open() override;
};

class SkillsTile : public BaseHomeTile {               // with how many are learnt
public:
    void UpdateButtonValues() override;
protected:
    void OnCreate() override;
    void Open() override;
private:
    void TellWhatWasLearnt();                          // overnight, or while he flew
};

class ShopTile : public BaseHomeTile {
public:
    void UpdateButtonValues() override;
protected:
    void OnCreate() override;
    void Open() override;
private:
    void CountOffers();
};

}  // namespace game
