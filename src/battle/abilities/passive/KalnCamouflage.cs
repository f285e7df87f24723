namespace KalnBattle;

/// <summary>Gives the owner evasion and protection when it enters bushes. The effects end when the owner leaves the bushes.</summary>
public sealed class KalnCamouflageAbility : BaseTriggeredAbility
{
    // During PreUnitMove the event's caster tiles are the tiles to which the move leads.
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.OnOwnerAbilityInit | (DSL.On(EventTriggerType.PreUnitMove) & DSL.OwnerIsCaster & DSL.AmountIsZero(HidingTiles(DSL.Caster))))
        & DSL.AmountIsEqualOrGreater(HidingTiles(DSL.CasterTile), DSL.One);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Camouflage_DmgReduction, AbilityStateReference, DSL.Owner)
        & DSL.AddStaticStatModifierEffectToOwner(EffectType.Camouflage_Evade, StatType.EvasionChance, Constant(Const.defensePct));

    private TargetsSelector HidingTiles(TargetsSelector source) => CamouflageDmgReductionEffect.GetHidingTiles(DSL, source);
}
