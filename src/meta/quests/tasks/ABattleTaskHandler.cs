/*
 * Turns the end of a battle into progress of a quest task. BattleEnded packs its arguments into an
 * EndedBattle, asks the subclass for a count and adds it if it is positive. The generic base first
 * reads the one parameter that the task needs, through a TaskParameter, and hands it to a second
 * Count overload. Subclasses therefore contain just the counting rule.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

public readonly record struct EndedBattle(
    GameMode Mode, BattleOutcome Outcome, bool WasLightningVictory, IBattleStatisticQuery Statistics, int? TrackIndex, WavesBattleState? Waves)
{
    public bool IsWon => Outcome == BattleOutcome.Win;
    /// <summary>
    /// A defeat counts as played, a retreat doesn't. IsWon is stricter and needs a victory.
    /// </summary>
    public bool IsPlayed => Outcome != BattleOutcome.Retreat;
}

/// <summary>The base of tasks that count something in each battle.</summary>
public abstract class ABattleTaskHandler : AQuestTaskHandler
{
    /// <summary>
    /// Returns how much this battle adds. Zero or less adds nothing, so a subclass returns 0 to say
    /// that the battle doesn't count.
    /// </summary>
    protected abstract int Count(EndedBattle battle);

    public sealed override void BattleEnded(
        GameMode gameMode, BattleOutcome outcome, bool wasLightningVictory, IBattleStatisticQuery battleStatisticQuery, int? trackIndex = null,
        WavesBattleState? wavesBattleState = null)
    {
        int count = Count(new(gameMode, outcome, wasLightningVictory, battleStatisticQuery, trackIndex, wavesBattleState));
        if (count > 0) AddAmount(count);
    }

    protected static int OneIf(bool condition) => condition ? 1 : 0;
    /// <summary>
    /// Filters that are left out are set to null, so With() restricts neither attackers, targets
    /// nor the kind of damage.
    /// </summary>
    protected static DamageEventFilters With(List<IUnitFilter>? attackers = null, List<IUnitFilter>? targets = null, IDamageFilter? damage = null) =>
        DamageEventFilters.Default with { AttackerFilters = attackers, TargetFilters = targets, DamageFilter = damage };
}

/// <summary>The base of tasks with a parameter that says what is counted. If the parameter is missing, that is reported after each battle.</summary>
public abstract class ABattleTaskHandler<T>(Contract contract, TaskParameter<T> parameter) : ABattleTaskHandler where T : class
{
    protected Contract Contract => contract;

    protected abstract int Count(EndedBattle battle, T wanted);

    /// <summary>
    /// Sealed, so that a subclass can't skip the check for the parameter and has to implement the
    /// overload that receives it.
    /// </summary>
    protected sealed override int Count(EndedBattle battle)
    {
        // Read anew for each battle. The result is null both when the task has no parameters at
        // all and when just this one is missing.
        T? wanted = GetTaskParameters() is { } parameters ? parameter.Read(parameters) : null;
        // IsInvalid returns true when the condition fails, so Count is reached only with a value
        // that isn't null.
        return IsInvalid(contract, wanted != null, parameter.Name) ? 0 : Count(battle, wanted!);
    }
}

/// <summary>A parameter of a task, with the way to read it.</summary>
public sealed record TaskParameter<T>(string Name, Func<TaskParametersDto, T?> Read) where T : class;

/// <summary>
/// The known parameters, shared by the handlers. Each pairs the name used in reports with a
/// function that returns null if the value is missing. Optional enum values are turned into a
/// filter or a list, as T must be a reference type.
/// </summary>
public static class TaskParameter
{
    public static readonly TaskParameter<IUnitFilter> Class = new("unitClass", task => task.unitClass is { } value ? new UnitWithClassFilter(value) : null);
    public static readonly TaskParameter<IUnitFilter> Color = new("color", task => task.color is { } value ? new UnitWithAffinityFilter(value) : null);
    public static readonly TaskParameter<IUnitFilter> Hero = new("heroId", task => task.heroId is { } value ? new UnitWithQuestUnitIdFilter(value) : null);
    /// <summary>
    /// Uses the same filter as Hero, but reads unitId and reports that name.
    /// </summary>
    public static readonly TaskParameter<IUnitFilter> Unit = new("unitId", task => task.unitId is { } value ? new UnitWithQuestUnitIdFilter(value) : null);
    public static readonly TaskParameter<IUnitFilter> Faction = new("factionId", task => task.factionId is { } value ? new UnitWithFactionFilter(value) : null);
    public static readonly TaskParameter<IUnitFilter> FactionTrait = new("factionTrait", task => task.factionTrait is { } value ? new UnitWithFactionTraitFilter(value) : null);
    public static readonly TaskParameter<IUnitFilter> Trait = new("trait", task => task.trait is { } value ? new UnitWithTraitFilter(value) : null);
    /// <summary>
    /// This and the next two entries read the same damageProfileType but test different things: the
    /// configured profile of a unit, the way a unit was defeated, and the damage that was dealt.
    /// </summary>
    public static readonly TaskParameter<IUnitFilter> DamageProfileOfUnit = new(
        "damageProfileType", task => task.damageProfileType is { } value ? new UnitWithDamageProfileFilter(value, useUnitConfigInsteadOfUnitEntity: true) : null);
    public static readonly TaskParameter<IDefeatCircumstanceFilter> DamageProfileOfDefeat = new(
        "damageProfileType", task => task.damageProfileType is { } value ? new DefeatByDamageProfileFilter(value) : null);
    public static readonly TaskParameter<IDamageFilter> DamageProfile = new("damageProfileType", task => task.damageProfileType is { } value ? new DamageProfileTypeFilter(value) : null);
    public static readonly TaskParameter<IDamageFilter> DamageType = new("damageType", task => task.damageType is { } value ? new DamageTypeFilter(value) : null);
    /// <summary>
    /// An empty list becomes null and is reported as missing, since it could never match a battle.
    /// </summary>
    public static readonly TaskParameter<List<GameMode>> GameModes = new("gameModes", task => task.gameModes is { Count: > 0 } value ? value : null);
    /// <summary>
    /// Wraps the single mode in a list, so PvP becomes [PvP] and handlers can use Contains as they
    /// do with GameModes.
    /// </summary>
    public static readonly TaskParameter<List<GameMode>> GameMode = new("gameMode", task => task.gameMode is { } value ? [value] : null);
    public static readonly TaskParameter<string> HeroId = new("heroId", task => task.heroId);
}
