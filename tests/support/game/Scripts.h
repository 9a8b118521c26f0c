/// Packed story scripts from a few short records.
#pragma once

#include "engine/core/Text.h"
#include "game/story/VisualNovelInfo.h"

/// Each record gets its number and, where it has fewer, empty columns up to `time` and `next`.
struct Line
{
	std::string start; // from the type on
	float time = 0;
	int next = 1;
};

inline Line Talk(const std::string& text) { return { "CHAR_TALK|||Kai||||||" + text + "|||||", 0, 2 }; }

inline std::string Packed(const std::vector<Line>& lines)
{
	std::vector<std::string> records;
	for (const Line& line : lines)
	{
		std::string record = std::to_string(records.size() + 1) + "|" + line.start;
		while (std::ranges::count(record, '|') < 8)
			record += '|';
		records.push_back(record + "|" + std::to_string(line.time) + "|" + std::to_string(line.next) + "||");
	}
	return PackScript(Join(records, kRecordSeparator));
}
