namespace KalnBattle;

/// <summary>Leaves an effect on the tile where the owner started its turn, which can revive the owner there once.</summary>
/// <param name="reviveEffectType">The effect on the tile.</param>
/// <param name="doneEffectType">The effect that marks the owner after its return.</param>
public abstract class GhostReviveAbility(EffectType reviveEffectType, EffectType doneEffectType) : BaseTriggeredAbility
{
    public override AbilityPriority Priority => AbilityPriority.Late;

    protected override IAbilityTrigger CreateTrigger() => DSL.IsOwnersTurn() & DSL.On(EventTriggerType.PreUnitMove) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var start = DSL.CurrentTurnStartTile(DSL.Caster);
        return DSL.If(
            DSL.HasTile(start) & !DSL.HasEffect(DSL.Caster, doneEffectType) & DSL.OwnerIsCaster
            & !DSL.TileHasTriggeredAbility(start, TriggeredAbilityType.BrokenIce),
            DSL.AddEffect(reviveEffectType, AbilityStateReference, DSL.Caster, start));
    }
}

public sealed class EchoesFromTheVoidAbility() : GhostReviveAbility(EffectType.EchoesFromTheVoid_Revive, EffectType.EchoesFromTheVoid_Revive_Done);
