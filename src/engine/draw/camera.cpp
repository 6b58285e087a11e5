/*
 * Turns a camera's settings and its node's place into matrices, and takes points between the
 * world, the viewport and the screen. The conversions rest on View and Projection, which are
 * worked out anew on each call, so a changed field counts at once. Frustum takes six planes from a
 * matrix to tell which boxes may be in the picture.
 */
#include "engine/draw/camera.h"
#include "engine/draw/light.h"

#include "engine/platform/app.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>

namespace engine {

COMPONENT(Camera)
COMPONENT(Light)
COMPONENT(CameraEffect)
COMPONENT(MeshRenderer)
COMPONENT(Sun)
COMPONENT(ReflectionProbe)
COMPONENT(Mirror)

Ref<Camera> Camera::Main() {
    for (Camera* c : All()) if (!c->target) return c;
    return {};
}

Vec2 Camera::TargetSize() const { return target ? Vec2(target->Width(), target->Height()) : Vec2(Screen::width, Screen::height); }

Mat4 Camera::View() const {
    Mat4 placed = glm::mat4_cast(node->Rotation());                      // a scaled parent does not scale the picture
    placed[3] = Vec4(node->Position(), 1);
    return glm::inverse(placed);
}
Mat4 Camera::Projection() const {
    Vec2 size = TargetSize() * viewport.Size();
    float aspect = size.y > 0 ? size.x / size.y : 1;
    // With a keepWidth of 1.6 and an aspect of 0.8, taller is 2: twice the height, and so the
    // width that 1.6 would show.
    float taller = std::max(1.0f, keepWidth / aspect), half = orthographicSize * taller;
    const float view = 2 * std::atan(std::tan(Radians(fieldOfView) / 2) * taller);
    const Mat4 whole = orthographic ? glm::ortho(-half * aspect, half * aspect, -half, half, nearClip, farClip)
                                    : glm::perspective(view, aspect, nearClip, farClip);
    if (frame == Whole) return whole;

    const Vec2 middle = 2.0f * frame.Center() - 1.0f;
    return glm::scale(Mat4(1), Vec3(1.0f / frame.Size(), 1)) * glm::translate(Mat4(1), Vec3(-middle, 0)) * whole;
}

Vec3 Camera::WorldToViewport(Vec3 point) const {
    Vec4 seen = View() * Vec4(point, 1), at = Projection() * seen;
    // In perspective, w is negative behind the camera and flips x and y, so look at z before using
    // them.
    return {at.x / at.w * 0.5f + 0.5f, at.y / at.w * 0.5f + 0.5f, seen.z};
}
Vec3 Camera::WorldToScreen(Vec3 point) const {
    Vec3 at = WorldToViewport(point);
    return Vec3((viewport.min + Vec2(at) * viewport.Size()) * TargetSize(), at.z);
}
Vec3 Camera::ViewportToWorld(Vec3 point) const {
    Mat4 projection = Projection();
    const Vec2 middle(projection[orthographic ? 3 : 2]);                 // where what lies straight ahead is drawn
    Vec2 at = (Vec2(point) * 2.0f - 1.0f - middle) / Vec2(projection[0][0], projection[1][1]);
    return Vec3(glm::inverse(View()) * Vec4(orthographic ? at : at * point.z, point.z, 1));
}
Camera::Ray Camera::ScreenRay(Vec2 pixels) const {
    Vec2 at = (pixels / TargetSize() - viewport.min) / viewport.Size();
    Vec3 from = ViewportToWorld({at, nearClip});
    // Two depths at the same spot of the viewport give the direction, in perspective and
    // orthographic alike.
    return {from, glm::normalize(ViewportToWorld({at, nearClip + 1}) - from)};
}


const std::vector<std::shared_ptr<Material>>& MeshRenderer::OwnMaterials() {
    // Only the first call copies; a material put into the list later stays shared.
    if (!std::exchange(own_, true)) for (auto& material : materials) material = material ? material->Copy() : std::make_shared<Material>();
    return materials;
}

Frustum::Frustum(const Mat4& toClip) {
    Mat4 rows = glm::transpose(toClip);
    // Inside means -w <= x, y, z <= w. Even planes keep w - axis >= 0, odd ones w + axis >= 0.
    for (int i = 0; i < 6; ++i) planes_[i] = rows[3] + rows[i / 2] * (i % 2 ? 1.0f : -1.0f);
}
bool Frustum::Sees(const Box& box) const {
    // The last term is the box's reach towards the plane. Only the sign counts, so the planes need
    // no normalizing. A box beyond a corner may still pass.
    for (const Vec4& p : planes_) if (glm::dot(Vec3(p), box.center) + p.w + glm::dot(glm::abs(Vec3(p)), box.half) < 0) return false;
    return true;
}

}  // namespace engine
