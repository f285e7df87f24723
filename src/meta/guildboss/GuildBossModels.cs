using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Gives the models of tiers, sets and encounters the values that change.</summary>
public interface IGuildBossModelDelegate
{
    CurrentGuildBossSetDto? GetCurrentGuildBossSet();
    List<GuildBossPlayerContributionSummary> GetPlayerContributions();
    List<GuildBossModifier> GetModifiers(EncounterIndex encounterIndex, bool onlyApplied);
    List<UnitModifier> GetActiveBossUnitModifiers();
    List<GuildBossPlayerActivity> GetPlayerActivities();
}

/// <summary>A step of the season's ladder.</summary>
public sealed class GuildBossTierModel(TierIndex index)
{
    public readonly List<GuildBossSetModel> Sets = [];
    public readonly TierIndex Index = index;

    /// <summary>The first tier is common, the fifth legendary.</summary>
    public Rarity GetRarity() => (Rarity)Index.GetIntValue();
}

/// <summary>A boss with its crystals.</summary>
public sealed class GuildBossSetModel(IGuildBossModelDelegate modelDelegate, GuildBossSetConfigDto setConfigDto, GuildBossTierModel parent)
{
    private readonly IGuildBossModelDelegate _delegate = modelDelegate;
    private readonly GuildBossSetConfigDto _setConfigDto = setConfigDto;

    public readonly List<GuildBossEncounterModel> Encounters = [];
    public readonly GuildBossTierModel Parent = parent;

    public SetIndex Index => _setConfigDto.set;
    public bool IsCurrentlyActiveSet => _delegate.GetCurrentGuildBossSet() is { } current && current.set == Index && current.tier == Parent.Index;

    /// <summary>The guild's experience for this set; 0 when the guild fights it for another time.</summary>
    public int GuildXp => IsCurrentlyActiveSet && _delegate.GetCurrentGuildBossSet()!.loopIndex > 0 ? 0 : _setConfigDto.guildXp;
    public List<GuildBossPlayerActivity> Activities => _delegate.GetPlayerActivities();

    public GuildBossEncounterModel? GetCurrentBossEncounter() => Encounters.Count > 0 ? Encounters[0] : null;
}

/// <summary>A boss or a crystal.</summary>
public sealed class GuildBossEncounterModel(IGuildBossModelDelegate modelDelegate, GuildBossEncounterConfigDto configDto, GuildBossSetModel parent)
{
    private readonly GuildBossEncounterConfigDto _configDto = configDto;
    private readonly IGuildBossModelDelegate _delegate = modelDelegate;
    private string? _unitIdWithoutLevel;
    private UnitLevel? _unitLevel;

    public readonly EncounterIndex Index = configDto.encounterIndex;
    public readonly GuildBossSetModel Parent = parent;

    // The damage so far; 0 unless the guild is fighting this set.

    public int MaxHP => Current?.enemyHp ?? 0;
    public int RemainingHP => Current?.enemyHpLeft ?? 0;

    public string BossUnitId => _unitIdWithoutLevel ??= UnitNamingConventions.GetUnitIdWithoutLevel(_configDto.unitId);
    public UnitLevel BossLevel => _unitLevel ??= UnitNamingConventions.GetLevelFromUnitId(_configDto.unitId ?? "");
    public GuildBossEncounterType EncounterType => _configDto.guildBossEncounterType;
    public string? BossType => _configDto.bossType;
    public List<string>? Enemies => _configDto.enemies;
    public List<string> DisallowedFaction => _configDto.disallowedFactions ?? [];
    public int SetGuildXp => Parent.GuildXp;
    public List<GuildBossPlayerContributionSummary> ContributionSummaries => _delegate.GetPlayerContributions();

    public List<GuildBossModifier> GetModifiers() => _delegate.GetModifiers(Index, false);
    public List<UnitModifier> GetActiveModifiers() => _delegate.GetActiveBossUnitModifiers();

    private GuildBossEncounterDto? Current =>
        Parent.IsCurrentlyActiveSet ? _delegate.GetCurrentGuildBossSet()?.encounters?.ElementAtOrDefault(Index.GetIntValue()) : null;
}

/// <summary>A modifier that weakens an encounter once it has lost enough health.</summary>
/// <param name="isCurrentSegment">Whether this is the next modifier that the guild can reach.</param>
public sealed class GuildBossModifier(GuildBossModifierDto modifier, bool isApplied, bool isCurrentSegment, int activeAtHpLost)
{
    public GuildBossModifierType Type { get; } = modifier.type;
    public string? Target { get; } = modifier.target;
    public string? SubTarget { get; } = modifier.subtarget;
    public int Amount { get; } = modifier.amount;
    public bool IsApplied { get; } = isApplied;
    public bool IsCurrentSegment { get; } = isCurrentSegment;
    public int ActiveAtHpLost { get; } = activeAtHpLost;
}

/// <summary>The terms of the words with which the end of a battle is praised.</summary>
public sealed record GuildBossBattleEndPerformanceTextKeys(string? TitleKey, string? SubtitleKey);
