/// What a player sees and can reach, read from the widgets: no renderer is needed.
#pragma once

#include "engine/core/Math.h"

#include <string>
#include <string_view>
#include <vector>

class Label;
class Object;
class Widget;
class World;

/// All active objects of a path such as "MessagePopup/kYesBtn", in reading order. Other objects may stand in between, and
/// "(Clone)" is left out.
std::vector<Object*> FindObjects(World& world, std::string_view path);

/// Active, not transparent, and not scrolled out of its view. It may still lie below a window.
bool IsSeen(const Widget& widget);
/// Below `root`, or everywhere without one, in reading order. Empty ones are left out.
std::vector<Label*> SeenLabels(World& world, const Object* root = nullptr);

/// The widget that a finger aims at to tap an object: its own, the first below it, or that of the button it is a part of.
Widget* TargetOf(Object& object);
/// The pixel to tap: the middle, or for a backdrop or a large area the first free spot.
Vec2 AimAt(const Widget& target);
/// Empty if a tap would reach it. Otherwise "'...' covers it", "it is disabled", and so on.
std::string WhyOutOfReach(Object& object);

/// Scene, screens, texts and buttons, for failure messages.
std::string DescribeScreen(World& world);
