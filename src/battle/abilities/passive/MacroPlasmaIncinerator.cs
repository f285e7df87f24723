namespace KalnBattle;

/// <summary>Shoots at all enemies on the tiles that the owner has marked. The marks stay.</summary>
public sealed class MacroPlasmaIncinerator_AttackAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var tiles = DSL.OwnerOfEffect(DSL.EffectsFromUnitSource(DSL.Owner, EffectType.MacroPlasmaIncinerator_Tile));
        return DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Enemies(DSL.Owner, DSL.Units(tiles, unique: true)), MinMaxDamage(abilityState),
            GetDamageProfileOrDefault(DamageProfileType.None), GetHits(), AbilityType);
    }
}
