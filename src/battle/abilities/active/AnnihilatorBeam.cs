/*
 * Bonds a pending-attack effect to the caster with the tiles from SelectTargetTiles, instead of
 * striking them in its own execution. A configured nrOfTargets of 0 makes any target invalid,
 * which switches the ability off.
 */
namespace KalnBattle;

public sealed class AnnihilatorBeamAbility()
    : AAnnihilatorBeamAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        Config.GetNumberConstant(Const.nrOfTargets) < 1 ? TargetingRule.AbilityIsNotDisabledByConfigModification : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(AddBondToCaster(EffectType.AnnihilatorBeam_PendingAttack, SelectTargetTiles(abilityState)), entities);
}
