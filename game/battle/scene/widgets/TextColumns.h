/// Lays out the floating texts of a battle. Those of one figure stand in a column over its head, so that it is seen at once
/// whose they are; columns make room for each other, for HP bars and for pupils' faces.
#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

class BattleUnit;
class FloatingText;

class TextColumns
{
public:
	/// Once a frame, with all texts that are taken.
	void Arrange(const std::vector<FloatingText*>& texts);

private:
	struct Column
	{
		Ref<Component> unit;
		Vec2 head{ 0 };
		float lift = 0;            // from there to its foot; kept when the HP bar that asked for it goes
		std::optional<Vec2> shift; // from there, to where there is room
	};
	Column& ColumnOf(BattleUnit& unit);

	std::vector<Column> _columns;
};
