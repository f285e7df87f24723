/*
 * Covers two explosions that hit a target and its surroundings but spare the caster.
 * ExplosivePresentsAbility deals the same strike to everybody in one set of units. FragBombAbility
 * keeps the middle and the surroundings apart, each with its own number of hits. Both run their
 * damage as an atomic group.
 */
using KalnCore;

namespace KalnBattle;

// What explodes in the hand of its caster, or near it.

/// <summary>Blows up a present of one's own, or an enemy, with everybody around.</summary>
public sealed class ExplosivePresentsAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.IfRangedCaster, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsUnit),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The caster is subtracted last, from the whole set, so it is spared even when it stands next
    /// to the explosion.
    /// </summary>
    public TargetsSelector GetTargets() => DSL.Target + DSL.AdjacentUnits(DSL.Target, unique: true) - DSL.Caster;
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamage(abilityState);

    public override bool CanBeReset() => false;
    /// <summary>
    /// The number of earlier uses sets no limit here.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(
        IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles) => BattleQuery.GetAdjacentTiles(targetTiles);

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        var present = BattleQuery.GetUnitConfig(Config.GetStringConstant(Const.unitId))?.VisualId ?? "";
        // Anyone who is not a friend is accepted. A friend must be the present itself, recognised
        // by comparing its quest unit id with the VisualId of the configured unit.
        return !target.IsFriend(caster, State) || target.GetQuestUnitId() == present ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        ExecuteAtomic(StrikeWithAbility(GetTargets(), GetDamage(abilityState)), entities, GroupType.Ability_AtomicGroup);
}

/// <summary>Hits whoever is on a tile, and whoever is around it. A big unit that is both takes both.</summary>
public sealed class FragBombAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileHasEnemyUnit),
    AbilityAttackType.DirectTargetAttack)
{
    public int GetNumHitsToTarget() => GetHits();
    public int GetNumHitsToAdjacent() => GetHits2();
    /// <summary>
    /// The unit in the middle is not taken out. With 3 hits for the target and 1 for the
    /// surroundings, a big unit that is in both groups takes 4.
    /// </summary>
    public TargetsSelector GetAdjacentTargets() => DSL.AdjacentUnits(DSL.Target, unique: false) - DSL.Caster;
    /// <summary>
    /// An average. The explosion itself uses MinMaxDamage instead.
    /// </summary>
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        ExecuteAtomic(
            DSL.SortedAttackSeries(
                DSL.Caster, DSL.Units(DSL.Target, unique: true), Explosion(GetNumHitsToTarget()), GetAdjacentTargets(), Explosion(GetNumHitsToAdjacent())),
            entities, GroupType.FragBomb_Damage);

        // ActiveTarget stands for whichever unit the series is dealing with, so one function
        // serves both groups and only the hits differ.
        AbilityBehaviour Explosion(int hits) => DSL.AttackDamage(
            DSL.Caster, DSL.ActiveTarget, MinMaxDamage(abilityState), DSL.Direct(GetDamageProfile()), DSL.Direct(hits), AbilityType);
    }
}
