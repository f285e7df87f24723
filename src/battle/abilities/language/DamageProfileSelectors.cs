namespace KalnBattle;

public sealed class DirectDamageProfileSelector(DamageProfileType? damageProfileType) : IDamageProfileSelector
{
    public DamageProfileType? Select(in AbilityEntities entities) => damageProfileType;
}
