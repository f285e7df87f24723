/*
 * Rates active abilities that heal, strengthen, restore or summon, one playbook for each ability.
 * Where a class overrides ShouldEvaluate or GetUseProbability, that part judges the unit as a
 * whole, while EvaluateInternal rates one caster position and returns a bucket of actions. Buckets
 * come from ScoreTargets when targets have to be compared, or from GenerateBucket when one number
 * describes the whole position. HealAroundPlaybook and ARestoresAbilityPlaybook hold the shared
 * scoring, to which their subclasses add the ability and, for healing, the selector of those
 * healed.
 */
using KalnCore;

namespace KalnBattle.AI;

// Abilities of the current roster that help friends.

/// <summary>Heals around a tile when it is worth it: when those in reach miss nearly the health of one unit together.</summary>
public abstract class HealAroundPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType) where TAbility : class
{
    /// <summary>
    /// A fraction in which the full health of one unit is 1, so the limit is 0.9. Casting before
    /// the division keeps it from becoming integer 0.
    /// </summary>
    private static readonly Fix64 _minSumMissingHealthPercentage = (Fix64)9 / 10;

    protected abstract ITargetsSelector HealTargets { get; }
    /// <summary>
    /// Added for each healed unit on the same scale as missing health, so 0.5 weighs as much as
    /// half a health bar.
    /// </summary>
    protected virtual Fix64 GetExtraUtility(IEntity healed) => Fix64.Zero;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The tile comes from the position being rated, so a selector that works from the caster's
        // tile looks around the planned place and not the present one.
        var context = new AbilityEntities(caster: caster, owner: caster, casterTile: casterPosition.MainTile);
        var sum = Fix64.Zero;
        // Units at 40 and 50 percent health add 0.6 + 0.5 = 1.1, which is above the limit of 0.9;
        // a single unit at 40 percent adds only 0.6.
        foreach (var unit in HealTargets.SelectUniqueUnits(context))
            sum += 1 - unit.GetComponent<HealthComponent>().RemainingPercentage() + GetExtraUtility(unit);
        return GenerateBucket(casterPosition, casterPosition.MainTile, sum, _minSumMissingHealthPercentage);
    }
}

public sealed class CombatRestorativesPlaybook() : HealAroundPlaybook<CombatRestorativesAbility>(ActiveAbilityType.CombatRestoratives)
{
    protected override ITargetsSelector HealTargets => Ability.HealTargets();
}

/// <summary>Friends that can attack afterwards count for more.</summary>
public sealed class DefendTheDivineWorkPlaybook() : HealAroundPlaybook<DefendTheDivineWorkAbility>(ActiveAbilityType.DefendTheDivineWork)
{
    protected override ITargetsSelector HealTargets => Ability.GetHealTargets();

    /// <summary>
    /// Attack targets are looked up from where the healed unit stands now. Two such friends
    /// contribute 1.0 before their missing health is counted.
    /// </summary>
    protected override Fix64 GetExtraUtility(IEntity healed) =>
        Query.HasValidTargets(healed, healed.GetUnitPosition(State), healed.GetNormalAttackType()) ? Fix64.Half : Fix64.Zero;

    /// <summary>
    /// An empty bucket is returned before any healing is summed if the position has no eligible
    /// target, however much health is missing nearby.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GetEligibleTargetsEntities(caster, casterPosition).Count == 0 ? new() : base.EvaluateInternal(caster, casterPosition, abilityState, customUtility);
}

public sealed class RevitalizingMalignancyPlaybook() : HealAroundPlaybook<RevitalizingMalignancyAbility>(ActiveAbilityType.RevitalizingMalignancy)
{
    protected override ITargetsSelector HealTargets => Ability.GetAllHealTargets();
}

/// <summary>For targets with two friends beside them that are no heroes.</summary>
public sealed class AdaptiveStrategyPlaybook() : Playbook<AdaptiveStrategyAbility>(ActiveAbilityType.AdaptiveStrategy)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The selector is built once but resolved anew for each scored context, so DSL.Target
        // means the target being rated at that moment.
        var followers = DSL.Friends(DSL.Caster, DSL.UnitsWithoutTrait(DSL.AdjacentUnits(DSL.Target, unique: true), UnitTrait.Hero));
        // Three matching neighbours score 3 and two score 2, while a single one gives null and not
        // a low score. The cast gives both branches a common nullable type.
        return ScoreTargets(caster, casterPosition, context => followers.SelectAllUnits(context).Count is var count and >= 2 ? count : (Fix64?)null);
    }
}

/// <summary>The more friends of the faction, the likelier.</summary>
public sealed class CatalystPlaybook() : Playbook<CatalystAbility>(ActiveAbilityType.Catalyst)
{
    private static readonly Fix64 _probabilityPerFriend = (Fix64)15 / 100;

    /// <summary>
    /// Six friends give 6 * 0.15 = 0.9; seven would give 1.05, which the minimum cuts to 1. With no
    /// friends the probability is 0.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) => Fix64.Min(
        Fix64.One, _probabilityPerFriend * Ability.GetEffectTargetsSelector().SelectAllUnits(new AbilityEntities(caster: unit)).Count);

    /// <summary>
    /// Targets are not ranked here; the number of friends has its influence through
    /// GetUseProbability alone.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GenerateBucketWithActionForEveryEligibleTarget(caster, casterPosition);
}

/// <summary>From where most friends profit; the more they are, the likelier.</summary>
public sealed class CrusadeOfWrathPlaybook() : Playbook<CrusadeOfWrathAbility>(ActiveAbilityType.CrusadeOfWrath)
{
    /// <summary>
    /// One friend is worth exactly the minimum utility, so a position that reaches nobody stays
    /// below it with 0.
    /// </summary>
    private static readonly Fix64 _utilityPerFriend = 1, _useProbabilityPerFriend = (Fix64)1 / 10;

    /// <summary>
    /// Takes the best count over the current tile and those the unit can move to, so a good place
    /// within reach counts even if the present one is poor. Four friends at the best tile give
    /// 4/10. EvaluateInternal counts again for the one position it is given.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit)
    {
        int most = 0;
        foreach (var tile in Query.GetCurrentAndMovableTilesOf(unit)) most = Math.Max(most, CountBuffed(unit, tile));
        return _useProbabilityPerFriend * most;
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GenerateBucket(casterPosition, caster, _utilityPerFriend * CountBuffed(caster, casterPosition.MainTile), _utilityPerFriend);

    /// <summary>
    /// Shared by both steps so that probability and utility count the same friends. The tile is
    /// passed in because the unit may not be standing there yet.
    /// </summary>
    private int CountBuffed(IEntity unit, IEntity? tile) => Ability.GetBuffTargets(DSL.Entity(unit))
        .SelectAllUnits(new AbilityEntities(caster: unit, owner: unit, casterTile: tile)).Count;
}

/// <summary>Needs two in reach; better beside an enemy.</summary>
public sealed class FoulInfusionPlaybook() : Playbook<FoulInfusionAbility>(ActiveAbilityType.FoulInfusion)
{
    private const int MinUtility = 2;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The caster may be among the eligible targets but must not help to reach the minimum of
        // two.
        int reached = GetEligibleTargetsEntities(caster, casterPosition.MainTile).Count(target => !target.Equals(caster));
        // The bonus is given only once the minimum is met: two reached beside an enemy become 3,
        // but one reached beside an enemy stays 1 and cannot qualify through the bonus.
        if (reached >= MinUtility && Query.GetAdjacentEnemies(casterPosition.MainTile, caster).Count > 0) reached++;
        return GenerateBucket(casterPosition, caster, reached, MinUtility);
    }
}

/// <summary>For friends whose ability is spent, the higher its level the better. More urgent when the caster is badly hurt.</summary>
public abstract class ARestoresAbilityPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType) where TAbility : class
{
    /// <summary>
    /// A caster at exactly half its health already gets probability 1; above that it is 1/2,
    /// whatever the exact value.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) =>
        unit.GetComponent<HealthComponent>().RemainingPercentage() <= Fix64.Half ? Fix64.One : Fix64.Half;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, static context => Score(context.Target));

        // Null is returned for targets without the component, without an active ability, or with
        // one that can still be used. A locked level scores 0 without being asked for its index;
        // otherwise the zero-based index is the score, so index 2 beats index 1.
        static Fix64? Score(IEntity target) =>
            target.TryGetComponent(out ActiveAbilityComponent? abilities) && abilities.GetActive() is { CanCurrentlyBeUsed: false } spent
                ? spent.AbilityState.Level.IsLocked ? 0 : spent.AbilityState.Level.ToZeroBasedIndex()
                : null;
    }
}

public sealed class InspiredToGreatnessPlaybook() : ARestoresAbilityPlaybook<InspiredToGreatnessAbility>(ActiveAbilityType.InspiredToGreatness);

/// <summary>For friends who have two to attack.</summary>
public sealed class MightOfHeroesPlaybook() : Playbook<MightOfHeroesAbility>(ActiveAbilityType.MightOfHeroes)
{
    /// <summary>
    /// Counts what the target could attack from its current position. The count is the score, and
    /// the minimum of 2 enforces the rule.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => GetEligibleTargetsForNormalAttack(context.Target, context.Target.GetUnitPosition(State)).Count, minUtility: 2);
}

/// <summary>Worth it when three have somebody to attack.</summary>
public sealed class MyWillBeDonePlaybook() : Playbook<MyWillBeDoneAbility>(ActiveAbilityType.MyWillBeDone)
{
    private const int MinAttackers = 3;

    /// <summary>
    /// The result is a fixed 2 or null, so three attackers and five are rated alike. The affected
    /// units are selected anew for each target's context, and their attack targets are looked up
    /// from where they stand now.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => Ability.GetAffectedSkorrani().SelectUniqueUnits(context)
            .Count(unit => Query.HasValidTargets(unit, unit.GetUnitPosition(State), unit.GetNormalAttackType())) >= MinAttackers ? 2 : (Fix64?)null,
        minUtility: 1);
}

/// <summary>For a dead hero, or two dead summons, with room for them.</summary>
public sealed class RitesOfRestorationPlaybook() : Playbook<RitesOfRestorationAbility>(ActiveAbilityType.RitesOfRestoration)
{
    /// <summary>
    /// Serves as base value and as threshold, so a possible resurrection qualifies even when nobody
    /// would be healed.
    /// </summary>
    private static readonly Fix64 _minUtility = 1;

    /// <summary>
    /// Asks only whether anything can be resurrected at all, with no position given. Numbers and
    /// free tiles depend on the position and are checked in EvaluateInternal.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => Ability.GetPossibleResurrectTargets().Count(new AbilityEntities(owner: unit)) > 0;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var context = new AbilityEntities(caster: caster, owner: caster, casterTile: casterPosition.MainTile, casterTiles: [casterPosition.MainTile!]);
        // One hero with one tile is enough, otherwise two summons need two tiles. Healing only
        // raises the value: three units to heal give 1 + 3 = 4, but without a resurrection the
        // bucket stays empty.
        return CanResurrectHeroes(1, context) || CanResurrectSummons(2, context)
            ? GenerateBucket(casterPosition, caster, _minUtility + Ability.GetHealTargets().SelectUniqueUnits(context).Count, _minUtility)
            : new();
    }

    private bool CanResurrectHeroes(int number, AbilityEntities context) => CanResurrect(Ability.GetPossibleResurrectHeroTargets(), number, context);
    private bool CanResurrectSummons(int number, AbilityEntities context) => CanResurrect(Ability.GetPossibleResurrectSummonTargets(), number, context);

    /// <summary>
    /// The dead and the tiles must each reach the number: two dead summons with a single tile fail,
    /// since 1 &gt;= 2 is false.
    /// </summary>
    private bool CanResurrect(TargetsSelector dead, int number, AbilityEntities context) =>
        dead.Count(context) >= number && Ability.GetResurrectTiles().Count(context) >= number;
}

/// <summary>The likelier, the more friends are around and the more heroes have fallen.</summary>
public sealed class UnbreakableDutyPlaybook() : Playbook<UnbreakableDutyAbility>(ActiveAbilityType.UnbreakableDuty)
{
    private const int PercentPerFriend = 10, PercentForFallen = 40, PercentForFallenAmidEnemies = 70;

    /// <summary>
    /// With three friends in range the result is 30 percent. If the average number of fallen is
    /// above 1, this becomes 30 + 40 = 70, or 30 + 70 = 100 with an enemy adjacent.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit)
    {
        // Without a main tile there is nothing to measure the surroundings from, so the
        // probability is 0.
        if (unit.GetMainTile(State) is not { } tile) return Fix64.Zero;
        int range = Ability.Config.GetNumberConstant(AbilityConstantType.range);
        int percent = PercentPerFriend * Query.GetSurroundingUnits(tile, range, friendsOf: unit).Count;
        // An average of exactly 1 adds nothing, and higher averages do not add more than the one
        // fixed amount.
        if (Ability.GetAmountOfDeadDominionUnits().CalculateAverage(new AbilityEntities(caster: unit, owner: unit, casterTile: tile)) > 1)
            percent += Query.GetAdjacentEnemies(unit, unit.GetCurrentOwnerEntityId()).Count > 0 ? PercentForFallenAmidEnemies : PercentForFallen;
        return percent.Pct();
    }

    /// <summary>
    /// Each target scores 1, which equals the minimum, so the situation is weighed in
    /// GetUseProbability and not here.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1);
}

/// <summary>The more can attack, the likelier.</summary>
public sealed class WarHowlPlaybook() : Playbook<WarHowlAbility>(ActiveAbilityType.WarHowl)
{
    /// <summary>
    /// Zero if the unit itself could damage no enemy, even when others could. Otherwise no further
    /// attacker gives 1/2, one gives 3/4, and two or more give 1.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit)
    {
        if (!EnemyCouldBeDamagedWithNormalAttack(unit)) return Fix64.Zero;
        int attackers = Ability.OtherBuffTargets().SelectUniqueUnits(new AbilityEntities(owner: unit)).Count(EnemyCouldBeDamagedWithNormalAttack);
        return attackers switch { 0 => Fix64.Half, 1 => (Fix64)3 / 4, _ => Fix64.One };
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1);
}

/// <summary>When there is nobody to attack yet, where enemies are within three tiles.</summary>
public sealed class WarConstructPlaybook() : Playbook<WarConstructAbility>(ActiveAbilityType.WarConstruct)
{
    private const int Range = 3;

    /// <summary>
    /// The inherited check is asked only when no enemy could be damaged by a normal attack, so both
    /// conditions must hold.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => !EnemyCouldBeDamagedWithNormalAttack(unit) && base.ShouldEvaluate(unit);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The caster's tile is filled in from each context, so enemies are counted around the
        // position being rated. The score is their number, and a minimum of 1 asks for at least
        // one.
        var near = DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Range, unique: true);
        return ScoreTargets(caster, casterPosition, context => near.SelectUniqueUnits(context).Count, minUtility: 1, fromWholePosition: true);
    }
}
