namespace KalnBattle;

/// <summary>At the start of the owner's turn, lets adjacent friends infiltrate, and lowers the damage that they take.</summary>
public sealed class NightshroudAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.IsTurnOf(DSL.Owner);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var friends = DSL.AdjacentFriends(DSL.Owner, unique: true);
        return DSL.AddEffect(
                EffectType.Infiltrate_UnitEffect, AbilityStateReference, DSL.Owner, DSL.UnitsWithoutTrait(friends, UnitTrait.Infiltrate), DSL.One)
            & DSL.AddEffect(EffectType.Nightshroud_DmgReduction, AbilityStateReference, DSL.Owner, friends, DSL.TurnsFromRounds(1));
    }
}
