namespace KalnBattle;

/// <summary>Marks the tiles on which the owner starts the battle.</summary>
public sealed class BreathOfSilence_SetStartAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.BreathOfSilence_StartPosition, AbilityStateReference, DSL.Tiles(DSL.Owner));
}
