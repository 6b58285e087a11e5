#pragma once
#include "engine/draw/material.h"
#include "engine/engine.h"

namespace game {

// Stands on the model of a hub that comes with a bundle of its own, and puts the pictures from there onto the land and the buildings.
// Without the bundle the model stays as it is.
class HDAirportLoader : public Component {
public:
    using Picture = std::shared_ptr<Texture>;
    Picture texture_T1, texture_T3;                    // of the land: near, and all around
    Picture texture_Buildings_HD_d, texture_Buildings_HD_n;              // colours; how the light falls
    std::shared_ptr<Material> terrain_1mat, terrain_3mat, buildings_HDmat;

protected:
    void OnCreate() override;
    void OnDestroy() override;                         // the pictures are large

private:
    Task<> Fetch(std::string bundle, std::string name, Picture HDAirportLoader::* to, void (HDAirportLoader::*show)());
    void ShowLand();
    void ShowBuildings();
    Node& Part(const char* name) const;
    static std::shared_ptr<Material> MaterialOf(Node& part);
};

}  // namespace game
