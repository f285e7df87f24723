/*
 * Defines the enumerations that classify a match: its mode, rules, stages, players, scoring and
 * ways to end. The members carry explicit numbers, so moving a line changes no value, while
 * changing a number alters what stored or cast numbers mean.
 */
using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>
/// SupportsMachinesOfWar lists its modes one by one, so a mode added here has no machines until it
/// is added there as well.
/// </summary>
[JsonConverter(typeof(DefaultEnumJsonParser), GameMode.Unknown)]
public enum GameMode
{
    Campaign = 0,
    PvP = 1,
    Waves = 2,
    EliteCampaign = 3,
    GuildBoss = 4,
    TreasureBeach = 5,
    Sandbox = 6,
    Replay = 7,
    SyncPVP = 8,
    Friendly = 9,
    LinearHeroEvent = 10,
    MirrorCampaign = 11,
    MirrorEliteCampaign = 12,
    LegendaryEvent = 13,
    GuildWars = 14,
    MachinesOfWarEvent = 15,
    Survival = 16,
    CampaignEvent = 17,
    Unknown = 9999,
}

public enum CampaignType { Standard = 0, Elite = 1, Mirror = 2, EliteMirror = 3, Event = 4 }

public enum SyncPvpRuleSet
{
    Deathmatch = 0,
    Heist = 1,
    KingOfTheHill = 2,
    Territories = 3,
    Boosts = 4,
    EscortTheSummons = 5,
    Draft = 6,
    Boosts_Infested = 7,
}

/// <summary>
/// Setup is zero, so a new MatchComponent starts in it without an assignment.
/// </summary>
public enum MatchStage { Setup = 0, Running = 1, Finished = 2 }

/// <summary>
/// TurnComponent moves from stage to stage with NextValueOrFirst until the requested one is
/// reached, so the order here is the order of a turn.
/// </summary>
public enum TurnStage { Change = 0, Prepare = 1, Draft = 2, Start = 3, End = 4 }

public enum PlayerType { Human = 0, AI = 1, Environment = 2, Network = 3, HumanAI = 4 }

public enum TeamPlayerIndex { Player1 = 0, Player2 = 1 }

/// <summary>
/// The numbers follow no single formula: team minus 1, plus 2 for a second player, fits teams 1 and
/// 2, but would give Team3Player1 the 2 of Team1Player2.
/// </summary>
public enum TeamWithPlayerIndex
{
    Team1Player1 = 0,
    Team2Player1 = 1,
    Team1Player2 = 2,
    Team2Player2 = 3,
    Team3Player1 = 4,
    Team3Player2 = 5,
    Team0Player1 = 6,
}

public enum DraftMode { None = 0, Standard = 1, Resurrect = 2 }

/// <summary>
/// WonMatch is zero, so a default value reads as a win; MatchComponent therefore keeps a nullable
/// reason.
/// </summary>
public enum BattleWinnerReason { WonMatch = 0, EnemySurrendered = 1, OutOfRounds = 2, EveryoneLost = 3 }

public enum ScoreEventType { Kill = 0, Damage = 1, CompleteWave = 2, SkipTurns = 3, Flee = 4 }

public enum VictoryPointSourceType { KillEnemyHero = 0, OwnTerritoryTile = 1, OccupyHillTileOnTurnStart = 2, KillEnemyGameModeSummon = 3 }

public enum VictoryConditionType
{
    MainPlayerHasNoHeroesAndSummons = 0,
    MainPlayerRoundLimitation = 1,
    KillAllEnemyUnits = 2,
    VictoryPoints = 3,
    KillEnemyBossUnit = 4,
    KillAllEnemyUnitsInclPlayer1Objects = 5,
    KillAllEnemyMainUnits = 6,
}

public enum LossConditionType { PlayersHasNoMainUnitsLeft = 0 }

/// <summary>The members stand for their numbers, and JSON has the number whatever the serializer does with enumerations.</summary>
[JsonConverter(typeof(EnumIntJsonConverter<AmountNeeded>))]
public enum AmountNeeded { Zero = 0, One = 1, Two = 2, Three = 3, Four = 4, Five = 5 }

/// <summary>The members stand for their numbers, and JSON has the number whatever the serializer does with enumerations.</summary>
[JsonConverter(typeof(EnumIntJsonConverter<PointsPerTrigger>))]
public enum PointsPerTrigger { Zero = 0, One = 1, Two = 2, Four = 4, Five = 5 }

public enum UtilityConfigCollectionType { Default = 0, SummonIceElemental = 1, MovementSuggestion = 2 }

/// <summary>
/// Tells which data a BattleEvent carries: its trigger constructor sets Trigger and fills the
/// entities, the other one fills EntityId and leaves the entities at their default.
/// </summary>
public enum BattleEventType { Trigger = 0, Removal = 1 }
