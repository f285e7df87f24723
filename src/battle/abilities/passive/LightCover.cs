namespace KalnBattle;

public sealed class LightCoverAbility() : CoverAbility(EffectType.LightCover, BLOCKING_TRAITS)
{
    public static readonly List<UnitTrait> BLOCKING_TRAITS = [UnitTrait.BigTarget, UnitTrait.Vehicle, UnitTrait.Mounted];

    public static bool IsUnitAffected(IEnumerable<UnitTrait> traits) => IsUnitAffected(traits, BLOCKING_TRAITS);

    protected override IAbilityTrigger CreateTrigger() => (AbilityTrigger)base.CreateTrigger() & DSL.AmountIsGreaterThanZero(UnitsThatNeedEffect());
}
