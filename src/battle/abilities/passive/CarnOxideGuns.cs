/*
 * Rolls the chance in the trigger, before the owner's ranged ability is carried out, so after a
 * failed roll no effect is added and no target is reported.
 */
namespace KalnBattle;

/// <summary>Gives the owner's ranged attacks a chance of extra damage.</summary>
public sealed class CarnOxideGunsAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitAbility) & DSL.IsRangedAttack() & DSL.OwnerIsCaster & DSL.Maybe(Constant(Const.chance));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.CarnOxideGuns_ExtraDmg, AbilityStateReference, DSL.Owner) + DSL.Inform(TagKey.Target_Id, DSL.Target);
}
