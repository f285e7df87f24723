namespace KalnBattle;

/// <summary>Each attack on the owner raises its extra damage, up to a limit. Once the owner has killed, adjacent friends get extra damage too.</summary>
public abstract class ABeaconOfRageAbility : BaseTriggeredAbility
{
    protected IAmountFormula GetMaxLevel() => Constant(Const.nrOfAttacks);
    protected IAmountFormula GetCurrentSelfEffectLevel() => DSL.Min(DSL.TotalTimesAttacked(DSL.Owner), GetMaxLevel());

    protected IAmountFormula GetCurrentFriendEffectLevel() =>
        DSL.ConditionalAmount(DSL.AmountIsGreaterThanZero(DSL.UnitsDefeated(DSL.Owner)), GetCurrentSelfEffectLevel());

    protected AbilityBehaviour GetUpdateSelfEffectBehaviour() =>
        BringToLevel(EffectType.BeaconOfRage_ExtraDamage, GetCurrentSelfEffectLevel());

    protected AbilityBehaviour GetUpdateFriendEffectBehaviour() =>
        BringToLevel(EffectType.BeaconOfRage_FriendlyExtraDamage, GetCurrentFriendEffectLevel());

    private AbilityBehaviour BringToLevel(EffectType effect, IAmountFormula level) =>
        DSL.If(DSL.AmountIsGreaterThanZero(level) & !DSL.HasEffect(DSL.Owner, effect), AddToOwner(effect))
        & DSL.If(DSL.HasEffect(DSL.Owner, effect), DSL.SetEffectLevel(DSL.Owner, effect, level));
}
