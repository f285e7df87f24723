namespace KalnBattle;

public sealed class LandMineAbility_AddEffect() : OwnerEffect(EffectType.LandMine_BlockTileMovement);

/// <summary>Damages the unit that steps on the mine. Summoned units take double damage.</summary>
public sealed class LandMineAbility : SteppedOnAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var (killer, damage) = (DSL.Killer(DSL.Owner), DmgDamage(abilityState));
        return DSL.AttackWithAbilityDamage(
            DSL.Owner, killer, DSL.ConditionalAmount(DSL.HasTrait(killer, UnitTrait.Summon), DSL.Double(damage), damage), AbilityType, DamageType.Physical);
    }
}
