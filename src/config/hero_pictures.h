#pragma once

#include <string>
#include <string_view>

namespace Game {

/// What a hero's face says. Without a word it is calm.
enum class Mood { Striking, Hurt, Triumphant };

/// The same picture of a hero in another mood. His bust knows them all, his figure is never striking.
std::string InMood(std::string picture, Mood mood);

/// The picture of a hero's card, on which he wears the costume `skin`.
std::string InCostume(std::string cardPicture, int skin);

/// Who stands before the light of a rare card, alone, by the picture on it.
std::string BeforeLight(std::string cardPicture);

/// For whom nobody has drawn: one of the heroes, for the same number the same one. `view` as in "Bust" or
/// "Head".
std::string PictureOfAnybody(int number, std::string_view view);

}  // namespace Game
