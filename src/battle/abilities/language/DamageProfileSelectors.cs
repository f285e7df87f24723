namespace KalnBattle;

// Selectors of damage profiles. Those that look at weapons answer None where they find no weapon, the others nothing.

public sealed class DirectDamageProfileSelector(DamageProfileType? damageProfileType) : IDamageProfileSelector
{
    public DamageProfileType? Select(in AbilityEntities entities) => damageProfileType;
}

/// <summary>That of the event.</summary>
public sealed class CurrentAttackDamageProfileSelector : IDamageProfileSelector
{
    public DamageProfileType? Select(in AbilityEntities entities) => entities.DamageProfile;
}

public sealed class FromConfigDamageProfileSelector(AbilityConfiguration config, AbilityConstantType constantType) : IDamageProfileSelector
{
    public DamageProfileType? Select(in AbilityEntities entities) => config.GetEnumConstant<DamageProfileType>(constantType);
}

/// <summary>That of the unit's latest death.</summary>
public sealed class KillingDamageProfileSelector(ITargetsSelector unit) : IDamageProfileSelector
{
    public DamageProfileType? Select(in AbilityEntities entities) =>
        unit.SelectUnit(entities, UnitSelectionType.Any)?.GetComponent<UnitComponent>().DeathCircumstances is { Count: > 0 } deaths
            ? deaths[^1].DamageProfile
            : null;
}

/// <summary>That of the weapon with which the caster would attack the target from where it stands.</summary>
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
