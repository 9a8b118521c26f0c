/// The tutorial: a script of numbered steps that leads a new player through two battles and the lobby, and later introduces
/// each content that opens. The Tutorial sheet says what a step shows and which comes next, TutorialScript.h what it does.
///
/// `UserData.TutorialStep` follows every step in memory. The server stores only the first step of a chapter, which is where
/// a restart resumes. docs/tutorial.md has the whole story.
#pragma once

#include "schema/ProgressEnums.h"

#include <vector>

class GameInfo;

/// Once, before the first scene: battles ask the tutorial for their team while they load.
void InstallTutorial();

/// False if the tutorial is switched off, if the step has no row, and for a content's step during the first tutorial.
bool CanPlayTutorial(eTutorialStep step);
/// Plays from this step on, in place of whatever step is waiting. False if it can't.
bool PlayTutorial(eTutorialStep step);
/// For the lobby's main screen as it comes to the top: starts the chapter that is due. False once the first tutorial is over.
bool ResumeTutorial();

bool CheckTutorial(const GameInfo& info, eTutorialStep step);
/// The Unit rows of the first battle's team.
const std::vector<int>& GetTutorialBattleUnitTID(const GameInfo& info);
/// The first step of the lobby chapter that the player has reached. A chapter whose prize he has already is passed over, since
/// the game may have been closed between the prize and the storing of the step.
eTutorialStep GetTutorialResumeStep(const GameInfo& info);
