/*
 * Reacts before the death of an adjacent friend and, by chance, revives it with limited health.
 * The effect added along with the revival bars the same unit from another one while it lasts.
 */
namespace KalnBattle;

/// <summary>Adjacent friends may be revived when they die, once a turn.</summary>
public sealed class SynapticImperativeAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: false, triggerOnSteppable: false) & DSL.AreFriends(DSL.Target, DSL.Owner) & DSL.OwnerIsAlive()
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.OnlyTargetable) & !DSL.HasEffect(DSL.Target, EffectType.SynapticImperative_RevivedEffect);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var health = DSL.StatAmount(DSL.Target, StatType.Health, StatPart.Initial, selectionType: UnitSelectionType.Any);
        // Health is capped at the initial value: hp 50 with an initial 30 gives 30. The marker
        // sits inside Maybe, so a failed roll leaves none.
        return DSL.Maybe(
            DSL.Revive(DSL.Owner, DSL.Target, DSL.Min(Variable(Var.hp, abilityState), health), HealType.NonMechanical, AbilityType)
            & DSL.AddEffect(EffectType.SynapticImperative_RevivedEffect, AbilityStateReference, DSL.Target, turns: 1),
            Constant(Const.chance));
    }
}
