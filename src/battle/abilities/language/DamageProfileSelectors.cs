namespace KalnBattle;

// Selectors of damage profiles. Without a weapon, those that depend on one return None; without a result, the others return null.

public sealed class DirectDamageProfileSelector(DamageProfileType? damageProfileType) : IDamageProfileSelector
{
    public DamageProfileType? Select(in AbilityEntities entities) => damageProfileType;
}

/// <summary>The profile of the event.</summary>
public sealed class CurrentAttackDamageProfileSelector : IDamageProfileSelector
{
    public DamageProfileType? Select(in AbilityEntities entities) => entities.DamageProfile;
}

public sealed class FromConfigDamageProfileSelector(AbilityConfiguration config, AbilityConstantType constantType) : IDamageProfileSelector
{
    public DamageProfileType? Select(in AbilityEntities entities) => config.GetEnumConstant<DamageProfileType>(constantType);
}

/// <summary>The profile that caused the unit's latest death.</summary>
public sealed class KillingDamageProfileSelector(ITargetsSelector unit) : IDamageProfileSelector
{
    public DamageProfileType? Select(in AbilityEntities entities) =>
        unit.SelectUnit(entities, UnitSelectionType.Any)?.GetComponent<UnitComponent>().DeathCircumstances is { Count: > 0 } deaths
            ? deaths[^1].DamageProfile
            : null;
}

/// <summary>The profile of the weapon with which the caster would attack the target from its position.</summary>
public sealed class NormalAttackDamageProfileSelector(IMatchState state, IBattleQuery query, ITargetsSelector caster, ITargetsSelector target)
    : IDamageProfileSelector
{
    public DamageProfileType? Select(in AbilityEntities entities)
    {
        IEntity? attacker = caster.SelectUnit(entities), defender = target.SelectUnit(entities);
        if (attacker == null || defender == null) return DamageProfileType.None;
        return query.GetAttackWeaponForDefaultNormalAttack(attacker, attacker.GetTiles(state), defender)?.Value?.DamageProfileType ?? DamageProfileType.None;
    }
}

public sealed class NormalMeleeAttackDamageProfileSelector(IBattleQuery query, ITargetsSelector caster) : IDamageProfileSelector
{
    public DamageProfileType? Select(in AbilityEntities entities) =>
        (caster.SelectUnit(entities) is { } attacker ? query.FindMeleeWeapon(attacker)?.Value?.DamageProfileType : null) ?? DamageProfileType.None;
}
