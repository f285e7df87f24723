/*
 * Holds two abilities that make a unit attack under a temporary effect. The first marks its target
 * and, if that has the chaos trait, pins it and lets the strongest attacker strike with an
 * overridden attack stat. The second moves the caster, lets it attack from the new tile with
 * additional hits, and spawns a unit on or near the tile that it left. Both add the temporary
 * effect right before the attack and remove it right after, which keeps it off later attacks.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Marks an enemy. An enemy of chaos is also pinned and attacked by the friend that can hurt it most.</summary>
public sealed class ExemplarOfHateAbility() : AActiveAbility(
    new(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.AllowObscuredTarget), AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // A formula, not a number: it is worked out for each candidate while sorting, and again
        // for the chosen attacker. With an attack of 500, a dmgPct of 150 and a maxDmg of 600 it
        // gives 600 instead of 750.
        var damage = GetAttackDamage(abilityState);
        var attacker = GetAttacker(damage);
        Execute(
            DSL.AddEffect(EffectType.ExemplarOfHate_Target, AbilityStateReference, DSL.Caster, DSL.Target, DSL.TurnsFromRounds(2))
            & DSL.If(
                DSL.HasTrait(DSL.Target, UnitTrait.Chaos),
                DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Caster, DSL.Target)
                & DSL.AddStatOverrideEffect(attacker, EffectType.TemporaryStatOverride, StatType.Attack, damage, isHidden: true)
                & DSL.UseNormalAttack(attacker, DSL.Target, AbilityType, options: new() { SkipEndTurnFlag = true, SkipAbilityFlag = true })
                & DSL.RemoveEffect(attacker, EffectType.TemporaryStatOverride)),
            entities);
    }

    // The damage is computed for the unit that attacks
    private IAmountFormula GetAttackDamage(AbilityState abilityState) => DSL.Min(
        Variable(Var.maxDmg, abilityState),
        DSL.PercentageOf(DSL.StatAmount(DSL.ActiveTarget, StatType.Attack), Variable(Var.dmgPct, abilityState)));

    private TargetsSelector GetAttacker(IAmountFormula damage)
    {
        // The caster competes as well, provided that it belongs to the faction.
        var friends = DSL.UnitsFromFaction(DSL.Friends(DSL.Caster, DSL.AllAliveUnits()) + DSL.Caster, UnitFaction.Umbrathi);
        var sorted = DSL.SortAttackersByDamagePredictionSelector(
            DSL.UnitsWhoCanAttack(friends, DSL.Target), DSL.Target, DSL.UnitNormalAttackType(DSL.ActiveTarget), damage,
            DSL.AttackHits(DSL.ActiveTarget, DSL.Target), DSL.NormalAttackDamageProfile(DSL.ActiveTarget, DSL.Target));
        // Cached because the override changes the attack stat that went into the sorting, and the
        // override, the attack and the removal must all reach the same unit.
        return DSL.Cache(DSL.First(sorted, 1));
    }
}

/// <summary>Flies to a tile next to another friend, attacks from there, and spawns a unit on the tile that it left.</summary>
public sealed class ExemplarOfTheMesharoAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree | TargetingRule.AllowObscuredTarget),
    AbilityAttackType.Others)
{
    /// <summary>
    /// The caster attacks after its move, so the ranges are measured as if it stood on each target
    /// tile. Tiles shared by several ranges are kept once.
    /// </summary>
    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles)
    {
        var tiles = new OrderedSet<IEntity>();
        foreach (var tile in targetTiles)
            foreach (var inRange in AttackQuery.GetAllTilesInNormalAttackRange(caster, new UnitPosition(tile)))
                tiles.Add(inRange);
        return tiles;
    }

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        if (!target.IsFreeTile(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false)) return TargetingRule.TargetMatchesDynamicRule;
        // The caster is skipped, or the tiles next to its present place would count as tiles next
        // to a friend.
        foreach (var unit in BattleQuery.GetAdjacentUnits(target))
            if (!unit.Equals(caster) && !unit.IsEnemy(caster, State))
                return TargetingRule.None;
        return TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Fixed before the move. A caster without a single tile of its own uses the first of its
        // several tiles.
        var left = DSL.Get(entities.CasterTile ?? entities.CasterTiles?[0]);
        var attack = DSL.AddEffect(EffectType.ExemplarOfTheMesharo_AdditionalHits, AbilityStateReference, DSL.Caster)
            & DSL.PerformAIAttackFromCurrentPosition(DSL.Target) & DSL.RemoveEffect(DSL.Caster, EffectType.ExemplarOfTheMesharo_AdditionalHits);
        // The attack depends on the caster being alive after the move, but the spawn does not. The
        // tile that was left comes first among the candidates; if it cannot take a unit, the
        // nearest one that can is used.
        Execute(
            DSL.MoveUnit(DSL.Caster, DSL.Target, new() { OverridePathfinderType = PathfinderType.Fly })
            & DSL.If(DSL.OwnerIsAlive(), attack)
            & DSL.Spawn(
                DSL.Caster, DSL.First(DSL.CanAddUnit(left + DSL.SortByDistance(DSL.Randomize(DSL.AllTiles()), left)), 1),
                Config.GetStringConstant(Const.unitId),
                SummonOptions(abilityState) with { Behaviour = DSL.AddTrait(DSL.ActiveTarget, UnitTrait.Stationary, isTemporary: false) }),
            entities);
    }
}
