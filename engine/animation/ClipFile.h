#pragma once

#include "engine/asset/Clip.h"

#include <string_view>
#include <vector>

// Clips that are written by hand: how screens open and close, buttons react, banners fly by.
//
//	<clips>
//	  <clip name="IN_Popup">
//	    <track target="Frame" property="scale" keys="0: 0.8, 0.25: 1" ease="EaseOutBack"/>
//	    <track target="Frame" property="alpha" keys="0: 0, 0.15: 1"/>
//	    <track property="position" relative="true" keys="0: 0 -40 0, 0.3: 0 0 0" ease="EaseOutCubic"/>
//	    <track target="Glow" property="active" keys="0: 0, 0.2: 1"/>
//	    <event time="0.25" call="OnResize(3)"/>
//	  </clip>
//	</clips>
//
// target     path of an object below the one that plays the clip; without one the object itself
// property   position, rotation (degrees about x, y and z), scale, active, "shape:NAME" for a blend shape, or any field of
//            a component that holds 1 to 4 numbers: alpha, color, size, amount ... "Panel.alpha" where several have it
// keys       "time: value, time: value". A colour may be written as #RRGGBBAA, an even scale as one number
// ease       how to go from each key to the next: Linear, Hold, or any easing by name. One key may have its own: "0.1: 5 Hold"
// relative   the values are added to what the object has by itself; for the scale they are factors
//
// A clip is as long as its last key or event unless it says length="0.5"; loop="true" makes it start over.

/// Throws a std::runtime_error with the line and the cure.
std::vector<ClipPtr> ReadClips(std::string_view text);

class XmlText;
namespace pugi
{
class xml_node;
}
/// All <clip> below a node of another file.
std::vector<ClipPtr> ReadClips(const XmlText& text, const pugi::xml_node& parent);
