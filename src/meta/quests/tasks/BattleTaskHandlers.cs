/*
 * Contains the counting rules for quest tasks about battles. After a battle the base class calls
 * Count, and the result is added to the task: 0 or 1 for tasks that count battles, or a total from
 * the battle statistics for tasks that count defeats, damage and the like. Rules that differ only
 * in their filter share an abstract base and pass it a TaskParameter. Raids take another path:
 * LocationRaided calls AddAmount directly, without Count. Unless a rule checks the outcome itself,
 * lost and abandoned battles count too.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// Won, played and raided battles

/// <param name="allowedGameModes">Null for all modes.</param>
public class WinBattlesTaskHandler(params GameMode[]? allowedGameModes) : ABattleTaskHandler
{
    /// <summary>
    /// A call without arguments gives an empty array, which is turned into null here. An empty set
    /// would instead reject all modes.
    /// </summary>
    private readonly HashSet<GameMode>? _allowedGameModes = allowedGameModes is { Length: > 0 } ? [.. allowedGameModes] : null;

    /// <summary>
    /// Without a set the lookup yields null, and null != false is true, so each victory counts.
    /// With a set of PvP only, a won Campaign battle yields false and adds 0.
    /// </summary>
    protected override int Count(EndedBattle battle) => OneIf(battle.IsWon && _allowedGameModes?.Contains(battle.Mode) != false);

    // The mode is not compared, as only battles of campaigns can be raided, and only after a victory.
    public override void LocationRaided(GameMode gameMode, int locationIndex, IEnumerable<string> enemies, bool isLightningRaid) => AddAmount(1);
}

public class WinLightningVictoryTaskHandler : ABattleTaskHandler
{
    /// <summary>
    /// Relies on the flag alone, without looking at the outcome.
    /// </summary>
    protected override int Count(EndedBattle battle) => OneIf(battle.WasLightningVictory);

    public override void LocationRaided(GameMode gameMode, int locationIndex, IEnumerable<string> enemies, bool isLightningRaid)
    {
        if (isLightningRaid) AddAmount(1);
    }
}

public class PlayPvpBattlesTaskHandler : ABattleTaskHandler
{
    /// <summary>
    /// A lost PvP battle counts as well, a retreat doesn't.
    /// </summary>
    protected override int Count(EndedBattle battle) => OneIf(battle.Mode == GameMode.PvP && battle.IsPlayed);
}

public class PlayBattlesInGameModeTaskHandler(Contract contract) : ABattleTaskHandler<List<GameMode>>(contract, TaskParameter.GameMode)
{
    protected override int Count(EndedBattle battle, List<GameMode> wanted) => OneIf(wanted.Contains(battle.Mode) && battle.IsPlayed);

    public override void LocationRaided(GameMode gameMode, int locationIndex, IEnumerable<string> enemies, bool isLightningRaid)
    {
        // Raids bypass the base's BattleEnded, so the parameter has to be read and checked here
        // again. It is read as a plain value, not as the list that TaskParameter.GameMode makes of
        // it.
        GameMode? wanted = GetTaskParameters()?.gameMode;
        if (IsInvalid(Contract, wanted != null, TaskParameter.GameMode.Name)) return;
        // The task's own mode decides: a task for Campaign gains 1 for each raid, a task for PvP
        // gains nothing.
        if (wanted is GameMode.Campaign or GameMode.EliteCampaign or GameMode.MirrorCampaign or GameMode.MirrorEliteCampaign or GameMode.MachinesOfWarEvent
            or GameMode.CampaignEvent) AddAmount(1);
    }
}

public class PlayBattlesInGameModeWithTrackTaskHandler(Contract contract) : ABattleTaskHandler<List<GameMode>>(contract, TaskParameter.GameMode)
{
    protected override int Count(EndedBattle battle, List<GameMode> wanted)
    {
        // Can't be null here, as the base has already read the game mode from the same parameters
        // before calling this method.
        string? track = GetTaskParameters()!.gameModeTrack;
        // The track is checked first, so a task without one is reported even after a battle that
        // has no track index. A battle without an index just counts 0, with no report.
        if (IsInvalid(Contract, track != null, "gameModeTrack") || battle.TrackIndex is not { } index) return 0;
        // The index of the battle is translated to a track name, as the task stores its track as
        // text. Mode, track and a battle without retreat are all needed for the 1.
        return OneIf(wanted.Contains(battle.Mode) && GrandAlliance.ToGrandAlliance(index) == track && battle.IsPlayed);
    }
}

/// <summary>
/// Derives from AQuestTaskHandler directly, as it has no rule for battles. Each raid adds 1,
/// whatever its mode or kind.
/// </summary>
public class RaidBattleTaskHandler : AQuestTaskHandler
{
    public override void LocationRaided(GameMode gameMode, int locationIndex, IEnumerable<string> enemies, bool isLightningRaid) => AddAmount(1);
}

public class DefeatWavesTaskHandler : ABattleTaskHandler
{
    /// <summary>
    /// Battles without waves have no wave state and count 0. Otherwise the defeated waves count
    /// even if the battle was lost in the end.
    /// </summary>
    protected override int Count(EndedBattle battle) => battle.Waves?.DefeatedWavesCount ?? 0;
}

// Victories with or without certain units

public class WinBattlesWithHeroTaskHandler(Contract contract) : ABattleTaskHandler<string>(contract, TaskParameter.HeroId)
{
    /// <summary>
    /// The hero has to be alive at the end, unlike in the lineup tasks below. The ids of the
    /// survivors carry a level and possibly a suffix, so both are removed, the level first, before
    /// the comparison with the plain id of the task.
    /// </summary>
    protected override int Count(EndedBattle battle, string wanted) => OneIf(
        battle.IsWon && battle.Statistics.GetAliveMainUnitIdsOfPlayer(includeMachines: true).Exists(id => UnitNamingConventions.GetUnitIdWithoutSuffix(UnitNamingConventions.GetUnitIdWithoutLevel(id)) == wanted));
}

/// <summary>Counts victories in which all heroes meet a condition, whether they have survived or not.</summary>
public abstract class AWinBattlesWithLineupTaskHandler(
    IUnitPropertiesProvider unitPropertiesProvider, Contract contract, TaskParameter<IUnitFilter> parameter, bool skipsMachines = true)
    : ABattleTaskHandler<IUnitFilter>(contract, parameter)
{
    /// <summary>
    /// Looks for a unit that breaks the condition and gives up at the first one. Example: with four
    /// matching heroes and one machine that doesn't match, the result is 1 if machines are skipped
    /// and 0 if they aren't.
    /// </summary>
    protected override int Count(EndedBattle battle, IUnitFilter wanted)
    {
        if (!battle.IsWon) return 0;
        List<string> lineup = battle.Statistics.GetLineupOfPlayer();
        foreach (string id in lineup)
        {
            UnitProperties? properties = unitPropertiesProvider.GetPropertiesForUnit(id);
            // Require returns true when the condition fails. A single unit without properties is
            // reported and makes the whole battle count 0, since its match can't be decided.
            if (Contract.Require(properties != null, "Can't get unit props", StackDict.New("unitId", id))) return 0;
            // A skipped machine neither helps nor harms; the check just moves on to the next unit.
            if (!(skipsMachines && properties!.Value.IsMachineOfWar) && !wanted.IsAMatch(id, properties!.Value)) return 0;
        }
        // An empty lineup passes the loop without any check, so it is excluded here.
        return OneIf(lineup.Count > 0);
    }
}

public class WinBattlesWithFactionLineupTaskHandler(IUnitPropertiesProvider unitPropertiesProvider, Contract contract)
    : AWinBattlesWithLineupTaskHandler(unitPropertiesProvider, contract, TaskParameter.Faction);
/// <summary>
/// The only lineup task here that doesn't skip machines, so a machine of another color spoils the
/// victory.
/// </summary>
public class WinBattlesWithColorLineupTaskHandler(IUnitPropertiesProvider unitPropertiesProvider, Contract contract)
    : AWinBattlesWithLineupTaskHandler(unitPropertiesProvider, contract, TaskParameter.Color, skipsMachines: false);
public class WinBattlesWithFactionTraitLineupTaskHandler(IUnitPropertiesProvider unitPropertiesProvider, Contract contract)
    : AWinBattlesWithLineupTaskHandler(unitPropertiesProvider, contract, TaskParameter.FactionTrait);

public class WinBattlesWithoutTraitTaskHandler(Contract contract) : ABattleTaskHandler<IUnitFilter>(contract, TaskParameter.Trait)
{
    /// <summary>
    /// One deployed unit or machine with the trait is enough to make the victory count 0.
    /// </summary>
    protected override int Count(EndedBattle battle, IUnitFilter wanted) => OneIf(battle.IsWon && battle.Statistics.GetAmountOfUnitsAndMachinesDeployed([wanted]) == 0);
}

public class WinBattlesWithoutDamageProfileTaskHandler(Contract contract) : ABattleTaskHandler<IUnitFilter>(contract, TaskParameter.DamageProfileOfUnit)
{
    /// <summary>
    /// The filter looks at the damage profile in the unit's config, so what matters is which units
    /// were deployed, not which damage they dealt.
    /// </summary>
    protected override int Count(EndedBattle battle, IUnitFilter wanted) => OneIf(battle.IsWon && battle.Statistics.GetAmountOfUnitsAndMachinesDeployed([wanted]) == 0);
}

public class WinBattlesWithoutUsingSummonsTaskHandler : ABattleTaskHandler
{
    /// <summary>
    /// Uses the same statistic as FriendlySummonsTaskHandler, which adds the number instead of
    /// requiring it to be 0.
    /// </summary>
    protected override int Count(EndedBattle battle) => OneIf(battle.IsWon && battle.Statistics.GetAmountOfSummonedUnitsAndMachinesOfPlayer() == 0);
}

/// <summary>Counts battles without a fallen hero. Despite its name it also counts lost battles, but none that the player left or restarted early.</summary>
public class WinBattlesWithoutLosingAHeroTaskHandler : ABattleTaskHandler
{
    /// <summary>
    /// The &amp;&amp; inside the parentheses binds tighter than ||, so a victory skips the test for
    /// a broken-off battle. A battle fought to a defeat with 0 dead main units gives 1, a victory
    /// with 1 dead gives 0.
    /// </summary>
    protected override int Count(EndedBattle battle) => OneIf(
        (battle.IsWon || battle.IsPlayed && !battle.Statistics.WasBrokenOff()) && battle.Statistics.GetAmountOfMainUnitsDeadOfPlayer() == 0);
}

// Defeated enemies, by their kind

public class SlayEnemiesTaskHandler(IUnitPropertiesProvider unitPropertiesProvider) : ABattleTaskHandler
{
    /// <summary>
    /// Null stands for no filter, so all defeated enemies count.
    /// </summary>
    protected override int Count(EndedBattle battle) => GetAmountOfEnemiesDefeated(battle.Statistics, unitPropertiesProvider, null);
}

/// <summary>
/// The parameter describes the defeated enemy here. In ASlayEnemiesWithTaskHandler it describes the
/// unit that defeated it.
/// </summary>
public abstract class ASlayEnemiesOfTaskHandler(IUnitPropertiesProvider unitPropertiesProvider, Contract contract, TaskParameter<IUnitFilter> parameter)
    : ABattleTaskHandler<IUnitFilter>(contract, parameter)
{
    protected override int Count(EndedBattle battle, IUnitFilter wanted) => GetAmountOfEnemiesDefeated(battle.Statistics, unitPropertiesProvider, [wanted]);
}

public class SlayEnemiesOfFactionTaskHandler(IUnitPropertiesProvider unitPropertiesProvider, Contract contract)
    : ASlayEnemiesOfTaskHandler(unitPropertiesProvider, contract, TaskParameter.Faction);
public class SlayEnemiesOfFactionTraitTaskHandler(IUnitPropertiesProvider unitPropertiesProvider, Contract contract)
    : ASlayEnemiesOfTaskHandler(unitPropertiesProvider, contract, TaskParameter.FactionTrait);
public class SlayEnemiesOfTraitTaskHandler(IUnitPropertiesProvider unitPropertiesProvider, Contract contract)
    : ASlayEnemiesOfTaskHandler(unitPropertiesProvider, contract, TaskParameter.Trait);
public class SlayEnemiesOfColorTaskHandler(IUnitPropertiesProvider unitPropertiesProvider, Contract contract)
    : ASlayEnemiesOfTaskHandler(unitPropertiesProvider, contract, TaskParameter.Color);
public class SlayEnemiesOfUnitIdTaskHandler(IUnitPropertiesProvider unitPropertiesProvider, Contract contract)
    : ASlayEnemiesOfTaskHandler(unitPropertiesProvider, contract, TaskParameter.Unit);

// Defeated enemies, by their attacker and the way of the attack

public class SlayEnemiesWithRangedAttacksTaskHandler : ABattleTaskHandler
{
    protected override int Count(EndedBattle battle) => battle.Statistics.GetAmountOfUnitsDefeatedByRangedAttacks();
}

public class SlayEnemiesWithMeleeAttacksTaskHandler : ABattleTaskHandler
{
    /// <summary>
    /// Calculated as the rest: with 10 defeats in total, 4 of them by ranged attacks, 6 are left. A
    /// defeat that isn't listed as ranged thus counts as melee. The empty list sets no filter, and
    /// both numbers have to cover the same defeats for the difference to hold.
    /// </summary>
    protected override int Count(EndedBattle battle) =>
        battle.Statistics.GetAmountOfUnitsDefeatedByUnitsAndMachines(new List<IUnitFilter>()) - battle.Statistics.GetAmountOfUnitsDefeatedByRangedAttacks();
}

public abstract class ASlayEnemiesWithTaskHandler(Contract contract, TaskParameter<IUnitFilter> parameter) : ABattleTaskHandler<IUnitFilter>(contract, parameter)
{
    /// <summary>
    /// The filter applies to the attackers, so this is the number of units defeated by those that
    /// match.
    /// </summary>
    protected override int Count(EndedBattle battle, IUnitFilter wanted) => battle.Statistics.GetAmountOfUnitsDefeatedByUnitsAndMachines([wanted]);
}

public class SlayEnemiesWithClassTaskHandler(Contract contract) : ASlayEnemiesWithTaskHandler(contract, TaskParameter.Class);
public class SlayEnemiesWithColorTaskHandler(Contract contract) : ASlayEnemiesWithTaskHandler(contract, TaskParameter.Color);
public class SlayEnemiesWithHeroTaskHandler(Contract contract) : ASlayEnemiesWithTaskHandler(contract, TaskParameter.Hero);
public class SlayEnemiesWithTraitTaskHandler(Contract contract) : ASlayEnemiesWithTaskHandler(contract, TaskParameter.Trait);
public class SlayEnemiesWithFactionTaskHandler(Contract contract) : ASlayEnemiesWithTaskHandler(contract, TaskParameter.Faction);
public class SlayEnemiesWithFactionTraitTaskHandler(Contract contract) : ASlayEnemiesWithTaskHandler(contract, TaskParameter.FactionTrait);

/// <summary>
/// Filters by the circumstances of the defeat instead of by attacker. A unit that can deal several
/// kinds of damage is therefore credited only for defeats with the wanted one.
/// </summary>
public class SlayEnemiesWithDamageProfileTaskHandler(Contract contract) : ABattleTaskHandler<IDefeatCircumstanceFilter>(contract, TaskParameter.DamageProfileOfDefeat)
{
    protected override int Count(EndedBattle battle, IDefeatCircumstanceFilter wanted) => battle.Statistics.GetAmountOfUnitsDefeatedByUnitsAndMachines([wanted]);
}

public class SlayEnemiesFromHigherElevationTaskHandler : ABattleTaskHandler
{
    protected override int Count(EndedBattle battle) => battle.Statistics.GetAmountOfUnitsDefeatedByUnitsAndMachines([new DefeatFromHigherElevationFilter()]);
}

// Abilities

public class UseAbilityTaskHandler : ABattleTaskHandler
{
    /// <summary>
    /// Limited to units, so abilities of machines don't count here, though they do in some of the
    /// tasks with a parameter below.
    /// </summary>
    protected override int Count(EndedBattle battle) => battle.Statistics.GetAmountOfAbilitiesUsedByUnitsAndMachines([new UnitOrMachineFilter(UnitFilterTarget.Unit)]);
}

/// <summary>
/// The users argument decides whether machines count along with units, and is passed as a filter
/// next to the one from the task.
/// </summary>
public abstract class AUseAbilityWithTaskHandler(Contract contract, TaskParameter<IUnitFilter> parameter, UnitFilterTarget users)
    : ABattleTaskHandler<IUnitFilter>(contract, parameter)
{
    protected override int Count(EndedBattle battle, IUnitFilter wanted) =>
        battle.Statistics.GetAmountOfAbilitiesUsedByUnitsAndMachines([new UnitOrMachineFilter(users), wanted]);
}

public class UseAbilityWithClassTaskHandler(Contract contract) : AUseAbilityWithTaskHandler(contract, TaskParameter.Class, UnitFilterTarget.UnitsAndMachines);
public class UseAbilityWithColorTaskHandler(Contract contract) : AUseAbilityWithTaskHandler(contract, TaskParameter.Color, UnitFilterTarget.UnitsAndMachines);
public class UseAbilityWithHeroTaskHandler(Contract contract) : AUseAbilityWithTaskHandler(contract, TaskParameter.Hero, UnitFilterTarget.UnitsAndMachines);
/// <summary>
/// The faction and faction trait tasks count units only, while those for class, color and hero
/// include machines.
/// </summary>
public class UseAbilityWithFactionTaskHandler(Contract contract) : AUseAbilityWithTaskHandler(contract, TaskParameter.Faction, UnitFilterTarget.Unit);
public class UseAbilityWithFactionTraitTaskHandler(Contract contract) : AUseAbilityWithTaskHandler(contract, TaskParameter.FactionTrait, UnitFilterTarget.Unit);

// Damage

public class DealDamageTaskHandler : ABattleTaskHandler
{
    /// <summary>
    /// Adds the damage itself, not the number of hits, so targets of such tasks are on the scale of
    /// damage points.
    /// </summary>
    protected override int Count(EndedBattle battle) => battle.Statistics.GetTotalDamageDealtByUnitsAndMachines(With());
}

public class DealAbilityDamageTaskHandler : ABattleTaskHandler
{
    protected override int Count(EndedBattle battle) => battle.Statistics.GetTotalDamageDealtByUnitsAndMachines(With(damage: new AbilityDamageFilter()));
}

public abstract class ADealDamageOfTaskHandler(Contract contract, TaskParameter<IDamageFilter> parameter) : ABattleTaskHandler<IDamageFilter>(contract, parameter)
{
    /// <summary>
    /// The wanted filter is applied to the damage, so it doesn't matter which unit dealt it.
    /// </summary>
    protected override int Count(EndedBattle battle, IDamageFilter wanted) => battle.Statistics.GetTotalDamageDealtByUnitsAndMachines(With(damage: wanted));
}

public class DealDamageOfTypeTaskHandler(Contract contract) : ADealDamageOfTaskHandler(contract, TaskParameter.DamageType);
public class DealDamageOfProfileTypeTaskHandler(Contract contract) : ADealDamageOfTaskHandler(contract, TaskParameter.DamageProfile);

/// <summary>
/// The damage filter is fixed by the subclass and not read from the task. Left at null it admits
/// all damage; the ability tasks below pass an AbilityDamageFilter to narrow the same rule.
/// </summary>
public abstract class ADealDamageWithTaskHandler(Contract contract, TaskParameter<IUnitFilter> parameter, IDamageFilter? damage = null)
    : ABattleTaskHandler<IUnitFilter>(contract, parameter)
{
    /// <summary>
    /// The first argument of With is the list of attackers, so the wanted filter selects who deals
    /// the damage.
    /// </summary>
    protected override int Count(EndedBattle battle, IUnitFilter wanted) => battle.Statistics.GetTotalDamageDealtByUnitsAndMachines(With([wanted], damage: damage));
}

public class DealDamageWithClassTaskHandler(Contract contract) : ADealDamageWithTaskHandler(contract, TaskParameter.Class);
public class DealDamageWithColorTaskHandler(Contract contract) : ADealDamageWithTaskHandler(contract, TaskParameter.Color);
public class DealDamageWithHeroTaskHandler(Contract contract) : ADealDamageWithTaskHandler(contract, TaskParameter.Hero);
public class DealAbilityDamageWithClassTaskHandler(Contract contract) : ADealDamageWithTaskHandler(contract, TaskParameter.Class, new AbilityDamageFilter());
public class DealAbilityDamageWithColorTaskHandler(Contract contract) : ADealDamageWithTaskHandler(contract, TaskParameter.Color, new AbilityDamageFilter());
public class DealAbilityDamageWithHeroTaskHandler(Contract contract) : ADealDamageWithTaskHandler(contract, TaskParameter.Hero, new AbilityDamageFilter());

public abstract class ADealDamageToTaskHandler(Contract contract, TaskParameter<IUnitFilter> parameter) : ABattleTaskHandler<IUnitFilter>(contract, parameter)
{
    /// <summary>
    /// Here the filter selects who receives the damage, with no limit on the attackers.
    /// </summary>
    protected override int Count(EndedBattle battle, IUnitFilter wanted) => battle.Statistics.GetTotalDamageDealtByUnitsAndMachines(With(targets: [wanted]));
}

public class DealDamageToFactionTaskHandler(Contract contract) : ADealDamageToTaskHandler(contract, TaskParameter.Faction);
public class DealDamageToUnitIdTaskHandler(Contract contract) : ADealDamageToTaskHandler(contract, TaskParameter.Unit);

/// <summary>
/// Checks the mode once for its subclasses, which get just the statistics and so can't see the mode
/// or the outcome.
/// </summary>
public abstract class AInGameModesTaskHandler(Contract contract) : ABattleTaskHandler<List<GameMode>>(contract, TaskParameter.GameModes)
{
    protected abstract int Count(IBattleStatisticQuery statistics);
    /// <summary>
    /// With [PvP] wanted, a Campaign battle gives 0 and its statistics aren't queried.
    /// </summary>
    protected override int Count(EndedBattle battle, List<GameMode> wanted) => wanted.Contains(battle.Mode) ? Count(battle.Statistics) : 0;
}

public class DealDamageInGameModesTaskHandler(Contract contract) : AInGameModesTaskHandler(contract)
{
    protected override int Count(IBattleStatisticQuery statistics) => statistics.GetTotalDamageDealtByUnitsAndMachines(With());
}

public class ScoreHitsInGameModesTaskHandler(Contract contract) : AInGameModesTaskHandler(contract)
{
    /// <summary>
    /// Hits and attacks are separate statistics, so this task and AttackUnitsInGameModesTaskHandler
    /// can advance by different amounts in the same battle.
    /// </summary>
    protected override int Count(IBattleStatisticQuery statistics) => statistics.GetTotalHitsDealtByUnitsAndMachines(With());
}

public class ScoreCritsInGameModesTaskHandler(Contract contract) : AInGameModesTaskHandler(contract)
{
    /// <summary>
    /// The same query as for all hits, narrowed to critical ones by the damage filter.
    /// </summary>
    protected override int Count(IBattleStatisticQuery statistics) => statistics.GetTotalHitsDealtByUnitsAndMachines(With(damage: new CriticalDamageFilter()));
}

public class AttackUnitsInGameModesTaskHandler(Contract contract) : AInGameModesTaskHandler(contract)
{
    protected override int Count(IBattleStatisticQuery statistics) => statistics.GetTotalAttacksDealtByUnitsAndMachines();
}

// Other feats

public class ScoreCritsTaskHandler : ABattleTaskHandler
{
    /// <summary>
    /// Counts like ScoreCritsInGameModesTaskHandler, but in each mode and without needing a
    /// parameter.
    /// </summary>
    protected override int Count(EndedBattle battle) => battle.Statistics.GetTotalHitsDealtByUnitsAndMachines(With(damage: new CriticalDamageFilter()));
}

public class ScoreBlocksTaskHandler : ABattleTaskHandler
{
    /// <summary>
    /// Only blocks made by units count, as the filter leaves out machines.
    /// </summary>
    protected override int Count(EndedBattle battle) => battle.Statistics.GetTotalBlocksMadeByUnitsAndMachines([new UnitOrMachineFilter(UnitFilterTarget.Unit)]);
}

public class OverkillsTaskHandler : ABattleTaskHandler
{
    protected override int Count(EndedBattle battle) => battle.Statistics.GetTotalOverKillsDealtByUnitsAndMachines();
}

public class FriendlySummonsTaskHandler : ABattleTaskHandler
{
    protected override int Count(EndedBattle battle) => battle.Statistics.GetAmountOfSummonedUnitsAndMachinesOfPlayer();
}

public class HealHealthTaskHandler : ABattleTaskHandler
{
    /// <summary>
    /// Adds the amount of health healed, not the number of heals.
    /// </summary>
    protected override int Count(EndedBattle battle) => battle.Statistics.GetTotalAmountUnitsGotHealed();
}

public class TraverseHexesTaskHandler : ABattleTaskHandler
{
    /// <summary>
    /// Adds the tiles moved in the whole battle, even if it was lost.
    /// </summary>
    protected override int Count(EndedBattle battle) => battle.Statistics.GetTotalTilesMoved();
}
