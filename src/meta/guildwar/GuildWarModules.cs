using KalnBattle;

namespace KalnMeta;

/// <summary>The common data of both phases of a guild war.</summary>
public abstract class GuildWarsEventSharedModuleData : LiveEventProgressionDataModule
{
    public GuildWarPersonalStateDto personalState = new();
    /// <summary>The rules of this war. They replace those that other events show.</summary>
    public new GuildWarConfigDto? config;
    public int battlefieldLevel;
    public long lastGuildWarEventId;
    public List<AGuildWarActivityLogEntryDto>? activityLogs;
}

/// <summary>The data of the phase in which both guilds attack.</summary>
public class GuildWarsEventModuleData : GuildWarsEventSharedModuleData
{
    public GuildWarTeamDto? team1;
    public GuildWarTeamDto? team2;
}

/// <summary>The data of the phase in which the guild prepares its defence.</summary>
public class GuildWarsPreparationEventModuleData : GuildWarsEventSharedModuleData
{
    public GuildWarTeamDto? team;
}

public class GuildWarPersonalStateDto
{
    public int teamIndex;
    public bool participated;
    public int attemptsLeft;
    public int team1WipeIndexSeen;
    public int team2WipeIndexSeen;
    /// <summary>Heroes who have attacked and can't attack again.</summary>
    public List<string> exhaustedUnits = [];
    /// <summary>The units that defended last time, by place; null where the zone's own guard stood.</summary>
    public List<List<string?>>? previousLineups = [];
    /// <summary>The machines of war that defended last time, by place.</summary>
    public List<string?>? previousMachineOfWarLineups = [];
    public bool participating;
    public bool autoOptIn;
}

public class GuildWarTeamDto
{
    public GuildWarGuildDataDto? guildWarGuildData;
    public int currentScore;
    public DefendingFrontlineDto? defendingFrontline;
    public int totalAttemptsLeft;
    public int totalMaxAttempts;
    public List<GuildWarTargetDto>? targets;
    public bool autoPickBattlefieldLevel;
    public int? desiredBattlefieldLevel;
    /// <summary>How often the whole front line has fallen.</summary>
    public int timesWiped;

    public bool IsMemberOfTeam(string userId) => guildWarGuildData?.members?.Exists(member => member.userId == userId) == true;
}

public class GuildWarTargetDto
{
    public string? zoneId;
    public GuildWarTargetId targetId;
}

public class GuildWarGuildDataDto
{
    public List<GuildMemberDto>? members;
    public string? guildId;
    public string? guildName;
    public string? icon;
}

public class DefendingFrontlineDto
{
    /// <summary>The zones by rows.</summary>
    public List<List<WarZoneDto>>? warZones;
}

/// <summary>A zone on the front line of a guild.</summary>
public class WarZoneDto
{
    public bool revealed;
    public string? zoneId;
    public WarZoneType? warZoneType;
    public ZonePartDto? zonePart1;
    public ZonePartDto? zonePart2;
    public List<ActiveZoneBuffDto>? activeZoneBuffs;
}

public class ActiveZoneBuffDto
{
    public string? buffId;
    public string? sourceWarZoneId;
}

/// <summary>The part of a zone that one player holds.</summary>
public class ZonePartDto
{
    public string? occupiedByUserId;
    public List<WarZoneSlotDto>? warZoneSlots;
}

/// <summary>A defending line-up.</summary>
public class WarZoneSlotDto
{
    public int attemptNumber;
    public int unitsLost;
    public List<DefendingUnitDto>? defendingUnits;
    public DefendingUnitDto? defendingMachineOfWar;
    public GuildWarActiveEncounterDto? activeEncounter;
    public string? defeatedByUserId;
    public int attemptDebuff;
}

public class GuildWarActiveEncounterDto
{
    public string? userId;
    public long createdOn;
    public long battleId;
}

public class GuildWarConfigDto
{
    public int activeEncounterLockedMinutes;
    public int encounterStartDeadlineMinutes;
    public int maxAttempts;
    public Dictionary<WarZoneType, int>? scorePerZoneType;
    public List<LineupEliminatedScoreEntryDto>? scoreForLineupEliminated;
    public int scoreFromUnitKilled;
    public int scoreForFirstLineupEliminated;
    public GuildWarBattlefieldConfigDto? battlefieldConfig;
    public Dictionary<WarZoneType, WarZoneConfigDto>? zoneTypeConfigs;
    public int guildWarCurrencyPerUnitDefeat;
    public bool useGuildDefensePowerForBonusScore;
    public ChestId warWinReward;
    public ChestId warLossReward;
    public Dictionary<string, AbilityConfigDto>? abilities;
    public Dictionary<string, WarZoneBuffConfigDto>? buffs;
    public int maxAttemptsLeftForAutoOptIn;
}

/// <summary>The points for defeating a line-up within certain numbers of attempts and losses.</summary>
public class LineupEliminatedScoreEntryDto
{
    public int maxAttempts;
    public int maxUnitsLost;
    public int score;
}

public class WarZoneConfigDto
{
    public string? boardId;
    public int spawnPointsSet;
    public string? visualId;
    public bool canBeMoved;
    public string? buffId;
}

public class WarZoneBuffConfigDto
{
    public string? abilityId;
    public WarZoneBuffScope scope;

    public override string ToString() => $"{abilityId} ({scope})";
}

public class GuildWarBattlefieldConfigDto
{
    public List<BattlefieldZoneTierConfigDto>? zoneTiers;
    public List<BattlefieldLevelConfigDto>? battlefieldLevels;
}

public class BattlefieldLevelConfigDto
{
    public int battlefieldLevel;
    public int scoreFactorPercent;
    public int defensePowerCap;
    public BattlefieldEntryEligibilityConfigDto? battlefieldEligibility;
    public int warWinGuildWarCurrency;
    public List<WarZoneTypeTierConfigDto>? zoneTiers;
    public int attemptDebuffPercent;
}

public class BattlefieldEntryEligibilityConfigDto
{
    public int minGuildLevel;
    public int minGuildPower;
    public int minOptedInPlayers;
}

public class WarZoneTypeTierConfigDto
{
    public WarZoneType warZoneType;
    public WarZoneTierType zoneTierId;
}

public class BattlefieldZoneTierConfigDto
{
    public WarZoneTierType zoneTierId;
    /// <summary>The guard that defends places which no player has taken.</summary>
    public string? npcUnitId;
    public List<Rarity>? rarityCaps;
}
