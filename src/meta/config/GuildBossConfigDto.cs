using System.Globalization;
using KalnCore;

namespace KalnMeta;

public class GuildBossConfigDto
{
    public List<GuildBossSeasonConfigsDto>? guildBossSeasonConfigsGDTO;
    public Dictionary<GuildBossSeasonConfigId, GuildBossSeasonDataConfigDTO>? guildBossSeasonDataConfigsGDTO;
    public MiscGuildBossConfigDto? misc;
    /// <summary>The sets of units by the name that seasons use.</summary>
    public Dictionary<string, GuildBossUnitsGlobalConfig>? unitSets;
    public List<string>? paragoths;
    /// <summary>Boards for the developers' sandbox.</summary>
    public List<BoardToInclude>? boards;
    public List<string>? boardsToInclude;
    public Dictionary<string, GuildBossModifierDto>? modifiers;
}

/// <summary>The units of one set, by unit id.</summary>
public class GuildBossUnitsGlobalConfig : Dictionary<string, GuildBossUnitsConfigDto>;

public class GuildBossUnitsConfigDto : TieredUnitConfigDto;

/// <summary>Durations in seconds.</summary>
public class MiscGuildBossConfigDto
{
    public StaminaConfigDto? attemptsStamina;
    public StaminaConfigDto? bombStamina;
    /// <summary>How long ago a player may have fought and still counts as active.</summary>
    public long guildBossContributionThreshold;
    public long bufferAfterSeasonEnd;
    public long bufferBeforeSeasonEnd;
    public Timestamp<Milliseconds, Server> firstSeasonStart;
    public long SeasonDuration;
}

/// <summary>The configuration of a season. Its real times come with the state of the guild boss.</summary>
public class GuildBossSeasonConfigsDto
{
    public GuildBossSeasonConfigId guildBossSeasonConfigId;
    public Timestamp<Milliseconds, Server> seasonStartsOn;
    public Timestamp<Milliseconds, Server> seasonEndsOn;
    public GuildBossSeasonBufferDto? bufferBeforeSeasonEnd;
    public GuildBossSeasonBufferDto? bufferAfterSeasonEnd;
}

public class GuildBossSeasonBufferDto
{
    public int seconds;
    public int minutes;
    public int hours;
    public int days;
}

public class GuildBossSeasonDataConfigDTO
{
    public GuildBossSeasonConfigId guildBossSeasonConfigId;
    public string? unitSet;
    public List<GuildBossTierConfigDto>? tiers;
    /// <summary>The rewards in the order of the positions to which they belong.</summary>
    public List<GuildBossSeasonEndRewardConfigDto>? seasonEndRewards;
    public ScoreModifiersConfigDto? scoreModifiers;
}

public class ScoreModifiersConfigDto
{
    public long loopMultiplier;
    public long tierMultiplier;
    public long setMultiplier;
    public long bossDamageMultiplier;
    public long crystalDamageModifier;
}

public class GuildBossTierConfigDto
{
    public TierIndex tier;
    public List<GuildBossSetConfigDto>? sets;
}

public class GuildBossSetConfigDto
{
    public SetIndex set;
    public int guildXp;
    /// <summary>The boss comes first.</summary>
    public List<GuildBossEncounterConfigDto>? encounters;
    public ChestId chestId;
}

public class GuildBossEncounterConfigDto
{
    public EncounterIndex encounterIndex;
    public GuildBossEncounterType guildBossEncounterType;
    public string? boardId;
    public int maxNrOfTurns;
    public string? bossType;
    /// <summary>The unit's id, which may end with a level.</summary>
    public string? unitId;
    public string? npc1id;
    public string? npc2id;
    public List<string>? enemies;
    public int spawnPointsSet;
    public List<GuildBossModifierTierDto>? modifiers;
    public List<string>? disallowedFactions;
}

/// <summary>A modifier that begins once the encounter has lost this much health.</summary>
public class GuildBossModifierTierDto
{
    public int hpLost;
    public string? modifier;
}

public class GuildBossModifierDto
{
    public GuildBossModifierType type;
    public string? target;
    public string? subtarget;
    public int amount;
}

/// <summary>The best position that gets the reward. Positions are counted from 0 here and from 1 on the screen.</summary>
public abstract class ALeaderboardRewardConfigDto
{
    public int position;
    public int? maxPosition;

    public string minPositionVisual => Text(position);
    public string maxPositionVisual => maxPosition is { } max ? Text(max) : "";
    public string positionTierVisual =>
        maxPosition is not { } max ? Text(position) + "+" : max == position ? Text(position) : $"{Text(position)} - {Text(max)}";

    private static string Text(int position) => (position + 1).ToString(CultureInfo.InvariantCulture);
}

public class LeaderboardTierRewardConfigDto : ALeaderboardRewardConfigDto
{
    public ChestId chestId;
}

public class LeaderboardPeriodRewardConfigDto : ALeaderboardRewardConfigDto
{
    public string? rewardId;
    public int index;
}

public class GuildBossSeasonEndRewardConfigDto : LeaderboardTierRewardConfigDto;

public class GuildWarSeasonEndRewardConfigDto : LeaderboardTierRewardConfigDto;
