/// Artifacts that the client rolls itself: those of the offline server and of dummy arena opponents.
#pragma once

#include <optional>
#include <vector>

class ArtifactData;
class GameInfo;
struct ArtifactsCreateRow;
struct ArtifactsRow;

/// What a creation recipe can yield.
std::vector<const ArtifactsRow*> GetArtifactCandidates(const GameInfo& info, const ArtifactsCreateRow& recipe);
/// The same for a recipe in a mail, where every kind of condition names a set.
std::vector<const ArtifactsRow*> GetArtifactListWithCreateTable(const GameInfo& info, const ArtifactsCreateRow& recipe);

/// Which of the levels that improve a sub option this is, counted from 0. Null for any other level.
std::optional<int> FindSubOptionStep(const GameInfo& info, int level);
/// Adds a sub option, or raises a random one if the artifact has more than `step` already.
void GrowSubOption(const GameInfo& info, ArtifactData& artifact, int step);
