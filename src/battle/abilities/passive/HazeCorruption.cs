/*
 * Strikes the dying target once more with extra damage when the living owner brings it to death.
 * Deaths caused by the HazeOfCorruption_DamageTransfer effect are left out, so damage passed along
 * that bond doesn't set this off.
 */
namespace KalnBattle;

public sealed class HazeCorruption_BonusHitAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsActor & DSL.IsDead(DSL.Target) & DSL.OwnerIsAlive()
        & !DSL.TriggeringEffectIs(EffectType.HazeOfCorruption_DamageTransfer);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, Variable(Var.extraDmg, abilityState), GetDamageProfile(), GetHits(), AbilityType);
}
