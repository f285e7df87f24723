/*
 * Gives the owner the ImpossibleForm effect and separately counts the attacks it receives, sending
 * out the attacker's id at each full interval.
 */
namespace KalnBattle;

public sealed class ImpossibleFormAbility() : OwnerEffect(EffectType.ImpossibleForm);

/// <summary>Publishes every ninth attack on the owner in an enemy's turn.</summary>
public sealed class ImpossibleForm_AttackAbility : BaseTriggeredAbility
{
    private const int Interval = 9;

    protected override IAbilityTrigger CreateTrigger()
    {
        var attacks = DSL.TimesReceivedAttackedThisTurn(DSL.Owner);
        // Zero is a multiple of 9 too, so it is excluded first; counts of 9 and 18 pass.
        return !DSL.IsOwnersTurn() & DSL.On(EventTriggerType.PreAttack) & DSL.OwnerIsTarget & DSL.AmountIsGreaterThanZero(attacks)
            & DSL.Modulo(attacks, DSL.Direct(Interval), DSL.Zero);
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Inform(TagKey.Caster_Id, DSL.Caster);
}
