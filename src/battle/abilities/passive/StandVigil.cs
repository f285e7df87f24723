/*
 * Keeps the aura's range in the owner's persistent data, which links the two abilities. The first
 * stores a range of one and adds the effects, and the second overwrites the range and refreshes
 * them.
 */
namespace KalnBattle;

// An aura whose range grows when a friend uses an ability, until the owner's next turn. Its effects read the stored range.

public sealed class StandVigil_AddEffectsAbility : InitGrant
{
    internal const string RangeKey = "RANGE";

    /// <summary>
    /// The range is stored before the effects are added, so they find a value from the start.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.SetPersistentData(AbilityType, DSL.Owner, RangeKey, DSL.One)
        & DSL.AddDynamicStatModifierEffectToOwner(EffectType.StandVigil_ExtraArmor, StatType.FixedArmor)
        & AddToOwner(EffectType.StandVigil_ExtraDmg);
}

public sealed class StandVigil_UpdateEffectRangeAbility : BaseTriggeredAbility
{
    public IAmountFormula GetCurrentRange() =>
        DSL.GetPersistentData(TriggeredAbilityType.StandVigil, DSL.Owner, StandVigil_AddEffectsAbility.RangeKey);

    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.UnitPostAbility) & DSL.AreFriends(DSL.Owner, DSL.Caster) & DSL.HasFaction(DSL.Caster, UnitFaction.Aurvane)
            & !DSL.HasTrait(DSL.Caster, UnitTrait.MachineOfWar) & DSL.IsActiveAbilityCountedAsUsed())
        | (DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.IsOwnersTurn());

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The same behaviour serves both triggers: the owner's turn start resets the range to one,
        // and a friend's ability sets it to Const.range. Further abilities set the same value
        // again and do not add to it.
        var range = triggerType == EventTriggerType.TurnStart_EffectActivation ? DSL.One : Constant(Const.range);
        // The refresh comes last because it must see the new range.
        return DSL.SetPersistentData(AbilityType, DSL.Owner, StandVigil_AddEffectsAbility.RangeKey, range)
            & DSL.Inform(TagKey.Custom_Data, range) & DSL.RefreshEffects();
    }
}
