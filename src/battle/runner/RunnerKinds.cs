/*
 * Names the phases of a battle, the reasons why a message is invalid and the modes for checking
 * replays, each with a fixed number.
 */
namespace KalnBattle;

public enum PhaseType
{
    StartBattle = 0,
    StartTurn = 1,
    EndTurn = 2,
    FinishUnitTurn = 3,
    AddUnit = 4,
    MoveUnit = 5,
    ActiveAbility = 6,
    Damage = 7,
    Surrender = 8,
    PickUnit = 9,
    RerollDraftOption = 10,
    SkipToNextWave = 11,
    ProcessDeaths = 12,
    ProcessDamageEvents = 13,
    ProcessPendingTriggeredAbilities = 14,
    Cheat = 15,
}

public enum InvalidMessageReasonType
{
    None = 0,
    UnitDoesNotExist = 1,
    SkipEnemyTurn = 2,
    Unreachable = 3,
    InvalidTarget = 4,
    Exception = 5,
    Cheat = 6,
    AddUnitAfterMatchStart = 7,
    StartMatchAfterMatchStart = 8,
    UnitOfInactivePlayer = 9,
    TooManyUnitsAdded = 10,
    AbilityCanNotBeUsed = 11,
}

/// <summary>
/// The modes are bits and can be combined: 1 and 2 give 3. All sets the lowest eight bits, so it
/// contains both modes and leaves room for others up to 128.
/// </summary>
[Flags]
public enum ReplayBugFinderModes { None = 0, VerifyBattleConfigDidNotDiverge = 1, VerifyMatchStateAfterReplayIsIdentical = 2, All = 255 }
