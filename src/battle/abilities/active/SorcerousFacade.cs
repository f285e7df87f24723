/*
 * Runs a normal attack on an enemy that the code picks itself, while the chosen target is the
 * friend to swap with. The swap is left to a delayed triggered ability.
 */
namespace KalnBattle;

/// <summary>Strikes the nearest enemy in range, and then swaps places with the target, which is a friend.</summary>
public sealed class SorcerousFacadeAbility() : AActiveAbility(
    new(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsFriendly), AbilityAttackType.Others)
{
    /// <summary>
    /// Cached so that the attack and the removal of the dead refer to the same enemy.
    /// </summary>
    public TargetsSelector GetTarget() => DSL.Cache(
        DSL.First(DSL.SortByDistance(DSL.ValidNormalAttackTargets(DSL.Caster, DSL.CasterTile), DSL.CasterTile), 1), matchAbilityEntities: false);

    /// <summary>
    /// The friend needs the trait, and the caster needs an enemy that it can attack from where it
    /// stands, or there would be nothing to strike.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target.HasTrait(UnitTrait.Thessik) && BattleQuery.HasValidTargets(caster, casterTiles, caster.GetNormalAttackType())
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var enemy = GetTarget();
        Execute(
            AddEffect(EffectType.SorcerousFacade_AdditionalHits, DSL.Caster + DSL.Target, DSL.TurnsFromRounds(1))
            + DSL.UseNormalAttack(DSL.Caster, enemy, AbilityType)
            + DSL.KillDeadUnits(DSL.Caster, enemy)
            + DSL.TriggerAbilityDelayed(DSL.Owner, TriggeredAbilityType.SorcerousFacade_Switch),
            entities);
    }
}
