/*
 * Splits a delayed shot into three abilities that communicate through the PrecisionShot_Aim effect
 * on the caster. PrecisionShotAbility only hands over to PrecisionShot_AimAbility, which places
 * the effect, and PrecisionShot_AttackAbility deals the damage while the effect is there.
 */
namespace KalnBattle;

public abstract class AimingAbility() : AActiveAbility(
    new(TargetingOptions.SelfCastIfValidCasterTargetingOptions, TargetingRule.CasterHasNotMoved), AbilityAttackType.Others)
{
    /// <summary>
    /// Inactive effects count as well.
    /// </summary>
    protected bool IsAiming(IEntity caster) => caster.HasEffect(State, EffectType.PrecisionShot_Aim, onlyActive: false);
}

public sealed class PrecisionShotAbility : AimingAbility
{
    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles) =>
        IsAiming(caster) ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(DSL.UseActiveAbility(DSL.Caster, DSL.Caster, ActiveAbilityType.PrecisionShot_Aim, AbilityType), entities);
}

public sealed class PrecisionShot_AimAbility : AimingAbility
{
    /// <summary>
    /// The duration of the aim effect, in turns.
    /// </summary>
    private const int Turns = 3;

    /// <summary>
    /// Refuses a caster that already aims, so the effect is not placed a second time.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles) =>
        IsAiming(caster) ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Does nothing if the caster or its unit component is missing.
        entities.Caster?.GetBaseUnitComponent()?.Bonus.Remove(UnitBonus.ForceAbilityOnFirstTurn);
        // Aiming runs under its own ability type, so PrecisionShot has to be marked as used
        // explicitly.
        Execute(
            AddEffect(EffectType.PrecisionShot_Aim, DSL.Owner, DSL.Direct(Turns)) & DSL.SetActiveAbilityUsed(DSL.Owner, ActiveAbilityType.PrecisionShot), entities);
    }
}

public sealed class PrecisionShot_AttackAbility() : AActiveAbility(
    new(false, TargetingRange.NormalAttack, RangedBool.True, TargetingRule.CasterMatchesDynamicRule | TargetingRule.TargetIsEnemy),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Once the aim effect is gone the shot is refused.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles) =>
        caster.HasEffect(State, EffectType.PrecisionShot_Aim, onlyActive: false) ? TargetingRule.None : TargetingRule.CasterMatchesDynamicRule;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        ExecuteAtomic(Strike(DSL.Target, DmgDamage(abilityState)), entities, GroupType.PrecisionShot_Attack);
}
