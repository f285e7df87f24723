/*
 * Selects what a save of the player's progression covers; LeaderboardProgression passes All.
 */
namespace KalnMeta;

public enum UserProgressionSaveType { All = 0, Chat = 1 }
