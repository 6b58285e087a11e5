#pragma once
#include "engine/engine.h"

namespace game {

class CameraBehaviour;

// What a shot needs to know. Authored below content/CameraBehaviourParams, or made for one run.
class CameraBehaviourParams : public DataAsset {
public:
    std::string m_typeName;                                              // of the behaviour that it is for
    Ref<Camera> m_camera;                                                // that is moved
    FIELDS(m_typeName)

    int typeId() const { return Id(m_typeName); }
    void Init(std::string typeName, const Ref<Camera>& camera) { m_typeName = std::move(typeName), m_camera = camera; }
    static int Id(std::string_view name) { return int(TextHash(name.data(), name.size())); }
};

// One scripted shot, which has the flight's cameras for a while:
//     shot.SetParams(params); cameraManager->StartCameraBehaviour("GameOver");
class CameraBehaviour : public Object {
public:
    INNER_ENUM(States, NOT_INITIALIZED, READY_TO_START, EXECUTING, ENDED)

    explicit CameraBehaviour(std::string name) : m_name(std::move(name)), m_id(CameraBehaviourParams::Id(m_name)) {}
    virtual std::string_view GetTypeName() const = 0;
    int GetTypeId() const { return CameraBehaviourParams::Id(GetTypeName()); }
    virtual std::shared_ptr<CameraBehaviourParams> GetParams() const = 0;
    // before each start; of another class they count as none
    virtual void SetParams(std::shared_ptr<CameraBehaviourParams> params) = 0;

    Event<int> OnStart, OnUpdate, OnStop, OnEnd;                         // with the id, after each of these:
    void Start();
    void Update();                                                       // in each physics step; only while it is EXECUTING
    void Stop();
    void End();                                                          // its shot is over: the behaviour itself calls it

    const std::string& name() const { return m_name; }
    int id() const { return m_id; }
    States state() const { return m_state; }

protected:
    virtual void StartShot() {}
    virtual void UpdateShot() {}
    virtual void StopShot() {}
    States m_state = States::NOT_INITIALIZED;

private:
    const std::string m_name;
    const int m_id;
};

template<class Params> class CameraBehaviourOf : public CameraBehaviour {
public:
    using CameraBehaviour::CameraBehaviour;
    std::shared_ptr<CameraBehaviourParams> GetParams() const override { return m_params; }
    void SetParams(std::shared_ptr<CameraBehaviourParams> params) override {
        m_params = std::dynamic_pointer_cast<Params>(params);
        m_state = States::READY_TO_START;
    }
protected:
    std::shared_ptr<Params> m_params;
};

// The shots that a flight has, by their names. At most one of them runs.
class CameraManager : public Component {
public:
    std::shared_ptr<CameraBehaviour> activeCameraBehaviour;              // the one last started, also when it has ended

    const std::map<int, std::shared_ptr<CameraBehaviour>>& GetCameraBehaviours() const { return m_cameraBehaviours; }
    CameraBehaviour& GetCameraBehaviour(int id) const { return *m_cameraBehaviours.at(id); }             // throws for one that isn't there
    CameraBehaviour& GetCameraBehaviour(std::string_view name) const { return GetCameraBehaviour(CameraBehaviourParams::Id(name)); }
    void AddCameraBehaviour(std::shared_ptr<CameraBehaviour> behaviour);             // in place of another one with its name
    void RemoveCameraBehaviour(int id);
    void RemoveCameraBehaviour(std::string_view name) { RemoveCameraBehaviour(CameraBehaviourParams::Id(name)); }
    void RemoveAllCameraBehaviours();
    void StartCameraBehaviour(int id);                                   // the one that runs stops first
    void StartCameraBehaviour(std::string_view name) { StartCameraBehaviour(CameraBehaviourParams::Id(name)); }
    void StopCameraBehaviour();

protected:
    void OnFixedUpdate() override { if (auto shot = activeCameraBehaviour) shot->Update(); }

private:
    std::map<int, std::shared_ptr<CameraBehaviour>> m_cameraBehaviours;
};

}  // namespace game
