/*
 * Shares a number of hits among the units in range, with the base class in charge of the sharing.
 * Its ExecuteBehaviour asks a subclass for Candidates and TotalHits, fixes the sorted targets in a
 * list, and joins one StrikeOne per target into a single behaviour. That behaviour runs in one
 * atomic group of the type given to the constructor. A subclass needs Var.minDmg in its
 * configuration, because the base sorts with it.
 */
namespace KalnBattle;

/// <summary>Base of attacks that distribute their hits evenly over all targets in range. The remaining hits go to the targets that the computer player would prefer.</summary>
public abstract class SpreadFire(TargetingOptions targetingOptions, GroupType groupType) : AActiveAbility(targetingOptions, AbilityAttackType.Others)
{
    private readonly UtilityDefinition _preference = new(UtilityType.Damage);

    protected abstract TargetsSelector Candidates { get; }
    protected abstract IAmountFormula TotalHits { get; }
    protected abstract AbilityBehaviour StrikeOne(TargetsSelector target, IAmountFormula hits, AbilityState abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var targets = DSL.SortUnitsByDamageUtility(Candidates, DSL.Owner, AbilityType, _preference, Variable(Var.minDmg, abilityState))
            .SelectUniqueUnits(entities);
        // Also keeps the division below from dividing by zero.
        if (targets.Count == 0) return;
        // Nine hits on four targets give each 2 and left 1, so the first in the order gets 3 and
        // the others 2. With two hits on three targets, each is 0 and the last one gets a strike
        // of 0 hits.
        var (each, left) = Math.DivRem(TotalHits.Calculate(entities), targets.Count);
        var strikes = DSL.Nothing();
        for (int i = 0; i < targets.Count; i++) strikes += StrikeOne(DSL.Get(targets[i]), DSL.Direct(i < left ? each + 1 : each), abilityState);
        DSL.AtomicGroup(groupType, () => Execute(strikes, entities));
    }
}

/// <summary>Gets one more hit for each burning tile on the board.</summary>
public sealed class GloomdartAbility() : SpreadFire(new(TargetingOptions.SelfCastIfEnemyInConfigRangeOptions), GroupType.Gloomdart)
{
    private static readonly EffectType[] _fire = [EffectType.Fire];

    protected override TargetsSelector Candidates => GetTargets();
    protected override IAmountFormula TotalHits => NrOfHitsFormula();

    /// <summary>
    /// The sum is capped at 9: 3 hits and 4 burning tiles make 7, but 3 and 8 make 9 instead of 11.
    /// </summary>
    public IAmountFormula NrOfHitsFormula() =>
        DSL.Min(DSL.Sum(DSL.Direct(GetHits()), DSL.Count(DSL.EntitiesWithEffects(DSL.AllTiles(), _fire))), DSL.Direct(9));

    public TargetsSelector GetTargets() =>
        DSL.Unobscured(DSL.Caster, DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Constant(Const.range), unique: true));

    protected override AbilityBehaviour StrikeOne(TargetsSelector target, IAmountFormula hits, AbilityState abilityState) => DSL.AttackWithAttackDamage(
        DSL.Owner, target, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Psychic), hits, AbilityType);
}

/// <summary>Hits and pins all enemies in range of the caster's weapon.</summary>
public sealed class FrenziedFiringAbility() : SpreadFire(TargetingOptions.SelfCastIfEnemyInWeaponRangeOptions, GroupType.FrenziedFiring)
{
    protected override TargetsSelector Candidates => GetTargets(DSL.Caster);
    protected override IAmountFormula TotalHits => DSL.Direct(GetHits());

    public TargetsSelector GetTargets(ITargetsSelector unit)
    {
        // The range is that of a normal attack, measured from the unit's main tile.
        var tile = DSL.MainTileOfUnits(unit);
        return DSL.Unobscured(DSL.Owner, DSL.SurroundingEnemies(unit, tile, DSL.NormalAttackRange(unit, tile), unique: true));
    }

    protected override AbilityBehaviour StrikeOne(TargetsSelector target, IAmountFormula hits, AbilityState abilityState) =>
        DSL.AttackWithAbilityDamage(DSL.Owner, target, MinMaxDamage(abilityState), DSL.Direct(GetDamageProfile()), hits, AbilityType)
        + DSL.AddEffect(EffectType.Pinned, AbilityStateReference, target);
}
