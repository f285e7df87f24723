/*
 * Defines the states, modes and results that campaign code passes around, each with an explicit
 * number, so moving a member does not change its value.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

[JsonConverter(typeof(DefaultEnumJsonParser), MapNodeType.unknown)]
public enum MapNodeType { unknown = 0, campaignBattle = 1, incursionBattle = 2, incursionEnhancement = 3, chest = 4 }

public enum CampaignLockedState { Locked = 0, UnlockedOngoing = 1, UnlockedFinished = 2, UnlockedCompleted = 3 }

public enum MachineOfWarMapNodeState { Available = 0, Discarded = 1, Completed = 2, NotReached = 3, Unknown = 4 }

public enum RunStatus { RunActive = 0, BattlesCompleted = 1, NotEnoughUnitsLeft = 2, EventIsOver = 3, Unknown = 999 }

public enum MowEventActionResult { Success = 0, Failure = 1 }

/// <summary>
/// StartLocation turns PreBattle into WhereToFind when the player came from there; a retry keeps
/// its own value.
/// </summary>
public enum StartBattleSource
{
    PreBattle = 0,
    RetryAfterDefeat = 1,
    RetryAfterVictory = 2,
    RetryAfterPause = 3,
    WhereToFind = 4,
}

public enum CampaignEventDifficultyMode { Standard = 0, Extremis = 1 }

/// <summary>
/// No member stands for having no medal: the default value is Bronze.
/// </summary>
[JsonConverter(typeof(DefaultEnumJsonParser), Medal.Bronze)]
public enum Medal { Bronze = 0, Silver = 1, Gold = 2, Platinum = 3 }

public enum WaveStatus { Completed = 0, Open = 1, Locked = 2, Repeatable = 3 }

public enum TreasureBeachStatus { Completed = 0, Open = 1, Locked = 2, NotConfigured = 3 }
