#pragma once
#include "flight/controls/gui_update_every.h"

namespace game {

// Numbers and names that the instruments write, five times a second. What reads the same as before is not written again. A sensor that
// has failed blinks "ERR".
class GUI_Readout : public GUI_UpdateEvery_Label {
protected:
    void UpdateEvery() override;
    virtual std::string Read() = 0;                                      // only while somebody flies
    std::string ErrorString = "ERR", pattern = "{0}";                    // what stands around it: a unit
    std::string Error() const;                                           // in the second half of each second
    FIELDS(ErrorString, pattern)
};

class GUI_CurrentAltidute_Label : public GUI_Readout {
public:
    INNER_ENUM(AltitudeMode, Total, Kilo, Kilo_Part)                     // feet; the thousands; what is left of them
    AltitudeMode Mode = AltitudeMode::Total;
    bool grouped = false;                                                // "36,000"
protected:
    std::string Read() override;
    FIELDS(Mode, grouped)
};
class GUI_CurrentHeading_Label : public GUI_Readout { std::string Read() override; };        // degrees, "024"
class GUI_CurrentSpeed_Label : public GUI_Readout { std::string Read() override; };          // knots
class GUI_CurrentVerticalSpeed_Label : public GUI_Readout { std::string Read() override; };  // feet a minute, at most 6,000
class GUI_Current_Coordinate : public GUI_Readout {
public:
    bool latidute = false, longidute = false;
private:
    std::string Read() override;
    FIELDS(latidute, longidute)
};

// Where the flight leads now.
class GUI_Target_Altidute_Label : public GUI_Readout { std::string Read() override; };
class GUI_Target_Speed_Label : public GUI_Readout { std::string Read() override; };
class GUI_Target_Distance_Label : public GUI_Readout { std::string Read() override; };       // nautical miles
class GUI_Target_Name_Label : public GUI_Readout { protected: std::string Read() override; };
class GUI_Target_Name_PFD_Label : public GUI_Readout { std::string Read() override; };       // what it is, and below that its name

// The same of one that may not lead now: the flight's own, and the one that was chosen on the map.
class GUI_Target_Distance_Mission_Label : public GUI_Readout { std::string Read() override; };
class GUI_Target_Distance_Custom_Label : public GUI_Readout { std::string Read() override; };
class GUI_Target_Mission_Name_Label : public GUI_Readout { std::string Read() override; };
class GUI_Compass_Target_Heading_Label : public GUI_Readout {            // the runway's course; nothing without one
    void UpdateEvery() override;
    std::string Read() override;
};

class GUI_TempLabel : public GUI_Readout {
public:
    float deltaEvery100M = 0.0065f;                                      // degrees a metre of height
private:
    std::string Read() override;
    FIELDS(deltaEvery100M)
};
class GUI_Wind_Amount : public GUI_Readout { std::string Read() override; };                 // knots

// Where the whole flight ends, how far that is, and when: "OSL  4.2 nm | 20:14", or "8:14 PM".
class GUI_Destination_Label : public GUI_Readout {
public:
    INNER_ENUM(Part, Code, Distance, Time)
    Part part = Part::Code;
private:
    std::string Read() override;
    FIELDS(part)
};

}  // namespace game
