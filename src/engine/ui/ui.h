#pragma once
#include "engine/draw/renderer.h"
#include "engine/ui/graphic.h"

namespace engine {

// All canvases together, as the frame drives them. Games use the components.
//
// Still pages cost nothing: layout runs for what was marked, the pictures of graphics are kept until they change, and the list of
// what can be seen is gathered anew only after something that shows has changed.
class UI {
public:
    static void LayOut();                                                // sizes and places of all that was marked; once a frame
    static void Draw();                                                  // without a graphics card it only prepares everything
    static void Changed() { changed_ = true; }                           // something can be seen, moves or catches touches: or no longer
    static void Resized(RectTransform& rect);                            // perhaps: it is looked at before the next layout

    // A graphic with what the groups and masks above make of it, in pixels. Later ones lie on top.
    struct Item { Graphic* graphic; Rect clip; float clipRadius; Vec4 clipFade; float alpha; Vec2 sunk; bool shows, catches; };
    struct Fade { size_t first, end; float alpha; };                     // items that fade as one picture
    struct Sheet {                                                       // of one canvas
        Canvas* canvas;
        std::vector<Item> items;
        std::vector<Fade> fades;                                         // the outer ones first
        std::vector<Renderer::Batch> batches;
        std::vector<Renderer::Group> groups;
    };
    static const std::vector<Sheet>& Sheets();                           // the lowest first

    static inline struct { int laidOut, rebuilt, drawn; } counts{};        // rectangles, pictures of graphics, graphics: in the last frame

private:
    struct Gatherer;
    static void Settle();
    static void NoteSize(RectTransform& rect);
    static void MakeBatches(Sheet& sheet);
    static inline bool changed_ = true;
};

}  // namespace engine
