namespace KalnBattle;

/// <summary>Harder to hit and to hurt from the first bush that it enters on. Its effects end when it leaves them.</summary>
public sealed class KalnCamouflageAbility : BaseTriggeredAbility
{
    // Before a move, the tiles of the caster are those to which it leads.
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.OnOwnerAbilityInit | (DSL.On(EventTriggerType.PreUnitMove) & DSL.OwnerIsCaster & DSL.AmountIsZero(HidingTiles(DSL.Caster))))
        & DSL.AmountIsEqualOrGreater(HidingTiles(DSL.CasterTile), DSL.One);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.Camouflage_DmgReduction, AbilityStateReference, DSL.Owner)
        & DSL.AddStaticStatModifierEffectToOwner(EffectType.Camouflage_Evade, StatType.EvasionChance, Constant(Const.defensePct));

    private TargetsSelector HidingTiles(TargetsSelector source) => CamouflageDmgReductionEffect.GetHidingTiles(DSL, source);
}
