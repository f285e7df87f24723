/*
 * Answers yes-or-no questions with which abilities and effects decide whether they apply. A
 * condition gets its selectors and queries when it is built; ShouldTrigger then resolves the
 * selectors against the entities of the current event and tests what they return. Nothing is
 * remembered between calls. None of the conditions looks at triggerType, so limiting one to a
 * certain event takes a further condition, combined with it by an operator such as &.
 */
namespace KalnBattle;

// Conditions about abilities and their use, about the damage of an event, and about effects. Missing data of an event makes them false.

public sealed class AbilitiesAreEqualTrigger(IAbilityTypeSelector x, IAbilityTypeSelector y) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        AbilityOrEffect? first = x.Select(entities), second = y.Select(entities);
        // Both sides are unwrapped first because two missing values would compare as equal, and
        // two unknown abilities must not match.
        return first is { } a && second is { } b && a == b;
    }
}

/// <summary>
/// An active ability is looked up in the abilities database, an effect in the effects database. A
/// selection that is neither, such as a triggered ability, gives false.
/// </summary>
public sealed class AbilityHasAttackTypeTrigger(
    IAbilityTypeSelector abilityType, AbilityAttackType attackType, IAbilitiesDatabase abilitiesDatabase, IEffectsDatabase effectsDatabase) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (abilityType.Select(entities) is not { } selected) return false;
        if (selected.ActiveAbility is { } ability) return abilitiesDatabase.GetActive(ability).AbilityAttackType == attackType;
        return selected.Effect is { } effect && effectsDatabase.GetEffect(effect).AbilityAttackType == attackType;
    }
}

/// <summary>
/// True only for active abilities under the rule that counts them once per battle;
/// HasUsedActiveAbilityThisTurnTrigger applies the same rule to its own candidates.
/// </summary>
public sealed class AbilityIsCountedOnceTrigger(IAbilityTypeSelector abilityType) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        abilityType.Select(entities)?.ActiveAbility is { } ability && StaticBattleRules.ActiveAbility.ShouldAbilityOnlyBeCountedOncePerBattleAbility(ability);
}

/// <summary>
/// Effects and triggered abilities have no ActiveAbility, so damage that comes from them is not a
/// normal attack here.
/// </summary>
public sealed class AbilityIsNormalAttackTrigger(IAbilityTypeSelector abilityType) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        abilityType.Select(entities)?.ActiveAbility is { } ability && StaticBattleRules.ActiveAbility.IsRegularAttack(ability);
}

/// <summary>
/// Asks IsRegularAbilityType instead of IsRegularAttack, which is the only difference from
/// AbilityIsNormalAttackTrigger.
/// </summary>
public sealed class IsAbilityNormalAttackOrHealOrRepairTrigger(IAbilityTypeSelector abilityType) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        abilityType.Select(entities)?.ActiveAbility is { } ability && StaticBattleRules.ActiveAbility.IsRegularAbilityType(ability);
}

/// <summary>Whether the ability is configured as a melee or a ranged attack. A regular attack is neither.</summary>
public sealed class AbilityIsAttackAbilityTrigger(IAbilitiesDatabase abilities, IAbilityTypeSelector ability) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (ability.Select(entities) is not { } selected) return false;
        // A triggered ability is tried before an active one. An effect has neither, so its config
        // stays null and the result is false.
        var config = selected.TriggeredAbility is { } triggered ? abilities.GetConfig(triggered)
            : selected.ActiveAbility is { } active ? abilities.GetConfig(active)
            : null;
        return config?.AttackRangeType is AttackRangeType.Melee or AttackRangeType.Ranged;
    }
}

public sealed class CanUseAbilityTrigger(ITargetsSelector unit, ActiveAbilityType ability) : AbilityTrigger
{
    /// <summary>
    /// A missing unit or an ability that the unit does not have yields null, and comparing with
    /// true turns that into false.
    /// </summary>
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        unit.SelectActor(entities)?.GetComponent<ActiveAbilityComponent>().GetOrNull(ability)?.CanCurrentlyBeUsed == true;
}

/// <summary>Whether the actor used an ability this turn that is no regular attack, heal or repair.</summary>
public sealed class HasUsedActiveAbilityThisTurnTrigger(IMatchState state, ITargetsSelector actor) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (actor.SelectActor(entities) is not { } user) return false;
        // Compared with the turn stored at the last use, so both numbers must count turns in the
        // same way.
        int turn = state.GetMatchTurn().GetAmountOfTurnsEnded(0);
        // The usage count must be above zero so that an ability never used cannot match by its
        // stored turn alone. An ability that counts once per battle matches only on its first use:
        // used again this turn, its count is 2 and it is passed over.
        foreach (var ability in user.GetComponent<ActiveAbilityComponent>().Abilities)
            if (ability.TotalUsageCount > 0 && ability.UnresetedLastTurnUsed == turn && StaticBattleRules.ActiveAbility.IsActiveAbility(ability.AbilityName) &&
                (ability.TotalUsageCount == 1 || !StaticBattleRules.ActiveAbility.ShouldAbilityOnlyBeCountedOncePerBattleAbility(ability.AbilityName)))
                return true;
        return false;
    }
}

/// <summary>Whether the owner has an ability, other than its regular attack, heal or repair, that is used up.</summary>
public sealed class HasActiveAbilityBeenUsedByOwnerAbilityTrigger : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (entities.Owner == null || !entities.Owner.TryGetComponent(out ActiveAbilityComponent? component)) return false;
        // Used up means that CanStillBeUsed is false. An ability that was used but has uses left
        // does not count, and one such ability that is used up is enough.
        foreach (var ability in component.Abilities)
            if (StaticBattleRules.ActiveAbility.IsActiveAbility(ability.AbilityName) && !ability.CanStillBeUsed)
                return true;
        return false;
    }
}

// Damage

public sealed class AttackDamageIsCriticalTrigger : AbilityTrigger
{
    /// <summary>
    /// Reads the same flag as WasCritTrigger, so the two give the same answer for an event.
    /// </summary>
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => entities.WasCrit;
}

public sealed class WasCritTrigger : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => entities.WasCrit;
}

public sealed class WasBlockTrigger : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => entities.WasBlock;
}

public sealed class IsFirstDamagingHitInSeriesTrigger : AbilityTrigger
{
    /// <summary>
    /// An unset flag counts as no, so the condition holds only when the hit is known to be the
    /// first that did damage.
    /// </summary>
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => entities.IsFirstDamagingHit == true;
}

public sealed class IsDamageEventOverkilledTarget : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => entities.WasOverkilled == true;
}

public sealed class AttackIsDamageTypeTrigger(DamageType damageType) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => entities.DamageType == damageType;
}

/// <summary>Whether the damage profile is one of these. When attacker and defender are given, it is that of the weapon with which the attacker would attack, otherwise that of the event.</summary>
public sealed class DamageProfileIsTrigger(
    IBattleQuery battleQuery, IMatchState state, ITargetsSelector? attacker, ITargetsSelector? defender, IReadOnlyList<DamageProfileType> damageProfileTypes)
    : AbilityTrigger
{
    /// <summary>
    /// Wraps a single profile in a list so that both constructors share one check.
    /// </summary>
    public DamageProfileIsTrigger(
        IBattleQuery battleQuery, IMatchState state, ITargetsSelector? attacker, ITargetsSelector? defender, DamageProfileType damageProfileType)
        : this(battleQuery, state, attacker, defender, [damageProfileType]) { }

    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        // Both selectors are needed for the weapon check; with only one of them the profile of the
        // event decides.
        if (attacker != null && defender != null)
        {
            IEntity? from = attacker.SelectFirst(entities), to = defender.SelectFirst(entities);
            // Between two units the weapon alone decides: if no weapon is found, the result is
            // false and the event's profile is not tried. If either side is not a unit, for
            // example a tile, the code goes on to the event's profile.
            if (from.IsUnit() && to.IsUnit())
                return battleQuery.GetAttackWeaponForDefaultNormalAttack(from, from.GetTiles(state), to.GetMainTile(state))?.Value is { } weapon &&
                    Contains(weapon.DamageProfileType);
        }
        return entities.DamageProfile is { } profile && Contains(profile);
    }

    private bool Contains(DamageProfileType type)
    {
        for (int i = 0; i < damageProfileTypes.Count; i++)
            if (damageProfileTypes[i] == type)
                return true;
        return false;
    }
}

public sealed class DamageProfileHasTraitTrigger(IBattleQuery battleQuery, DamageTrait damageTrait) : AbilityTrigger
{
    /// <summary>
    /// An event without a profile, or a profile that the query cannot find, has no traits and gives
    /// false.
    /// </summary>
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        entities.DamageProfile is { } type && battleQuery.GetDamageProfile(type)?.Value?.HasTrait(damageTrait) == true;
}

public sealed class DamageProfilesAreEqualTrigger(IDamageProfileSelector x, IDamageProfileSelector y) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        DamageProfileType? first = x.Select(entities), second = y.Select(entities);
        // Testing one side for null is enough: if only the second is missing, the comparison fails
        // anyway, and if both are, this test stops them from matching.
        return first != null && first == second;
    }
}

/// <param name="includeNotApplied">Whether profiles count that had no effect on the target.</param>
public sealed class DamageProfilesContainsTrigger(DamageProfileType damageProfile, bool includeNotApplied = false) : AbilityTrigger
{
    /// <summary>
    /// Looks at the profiles that were applied unless includeNotApplied widens it to those used; an
    /// event without such a list gives false.
    /// </summary>
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        (includeNotApplied ? entities.UsedDamageProfiles : entities.AppliedDamageProfiles)?.Contains(damageProfile) == true;
}

/// <summary>Whether the attack used other damage profiles than these. Each excluded entry covers one use: a profile that was used twice must be excluded twice.</summary>
/// <param name="includeNotApplied">Whether profiles count that had no effect on the target.</param>
public sealed class DamageProfilesContainOtherThanTrigger(DamageProfileType[] excludedDamageProfileTypes, bool includeNotApplied = false) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if ((includeNotApplied ? entities.UsedDamageProfiles : entities.AppliedDamageProfiles) is not { } profiles) return false;
        // Works on a copy, because the removals below would otherwise change the list that belongs
        // to the event.
        var others = new List<DamageProfileType>(profiles);
        // Remove takes out only the first match. If Psychic was used twice and is excluded once,
        // one entry is left and the result is true; excluding a profile that was not used changes
        // nothing.
        foreach (var excluded in excludedDamageProfileTypes) others.Remove(excluded);
        return others.Count > 0;
    }
}

// Effects

/// <summary>Whether the entity owns, or is affected by, an effect of one of the types.</summary>
public sealed class HasAnyEffectTrigger(ITargetsSelector selector, EffectType[] effectTypes, IEffectsQuery effectsQuery, bool onlyActive = false)
    : AbilityTrigger
{
    /// <summary>
    /// Tests only the first entity that the selector gives. Inactive effects count too unless
    /// onlyActive is set.
    /// </summary>
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        selector.SelectFirst(entities) is { } entity && entity.HasOneOfEffects(effectsQuery, effectTypes, onlyActive);
}

/// <summary>Whether the entity owns, or is affected by, an effect of the type.</summary>
public sealed class HasEffectTrigger(ITargetsSelector selector, EffectType effectType, IEffectsQuery effectsQuery, bool onlyActive = false) : AbilityTrigger
{
    /// <summary>
    /// Built once, so that the shared lookup, which takes an array, does not need a new one at each
    /// check.
    /// </summary>
    private readonly EffectType[] _effectTypes = [effectType];

    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        selector.SelectFirst(entities) is { } entity && entity.HasOneOfEffects(effectsQuery, _effectTypes, onlyActive);
}

/// <summary>
/// Narrower than HasEffectTrigger: being affected by the effect is not enough, the entity has to
/// own it.
/// </summary>
public sealed class IsOwnerOfEffectTrigger(ITargetsSelector selector, EffectType effectType, IEffectsQuery effectsQuery, bool onlyActive = false)
    : AbilityTrigger
{
    private readonly EffectType[] _effectTypes = [effectType];

    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        selector.SelectFirst(entities) is { } entity && effectsQuery.IsOwnerOfOneOfEffects(entity, _effectTypes, onlyActive);
}

/// <summary>Whether an effect of the type, active or not, affects the entity.</summary>
public sealed class IsEffectTargetTrigger(ITargetsSelector selector, EffectType effectType, IEffectsQuery effectsQuery) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        selector.SelectFirst(entities) is { } entity && effectsQuery.IsEffectTarget(entity, effectType, onlyActive: false);
}

/// <summary>Whether an effect lowers one of the stats.</summary>
public sealed class HasNegativeModifier(ITargetsSelector selector, StatType[] types, IEffectsQuery effectsQuery) : AbilityTrigger
{
    public HasNegativeModifier(ITargetsSelector selector, StatType type, IEffectsQuery effectsQuery) : this(selector, [type], effectsQuery) { }

    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (selector.SelectFirst(entities) is not { } entity) return false;
        // Modifiers are judged one by one and not added up: with +5 and -2 on the same stat the
        // result is still true. IndexOf gives -1 for a stat that was not asked for.
        foreach (var effect in effectsQuery.GetAllEffectsTargetingEntity(entity))
            if (effect.EffectEntity.TryGetComponent(out StatModifierComponent? modifier) && modifier.Amount < 0 && Array.IndexOf(types, modifier.StatType) >= 0)
                return true;
        return false;
    }
}

/// <summary>
/// The selector has to give the effect entity itself, not the unit that carries it; an entity
/// without an EffectComponent gives false.
/// </summary>
public sealed class IsEffectActiveTrigger(ITargetsSelector selector) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        selector.SelectFirst(entities) is { } entity && entity.TryGetComponent(out EffectComponent? effect) && effect.IsActive;
}

/// <summary>Whether one of the effects was created this turn, so that none of its turns has passed. Effects without a limit do not count.</summary>
public sealed class IsEffectCreatedThisTurnTrigger(ITargetsSelector effectSelector) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        // Equal counts mean that no turn has passed: 3 of 3 turns left is new, 2 of 3 is not.
        // Entities without an EffectComponent are skipped, and an empty selection gives false.
        foreach (var entity in effectSelector.SelectEffects(entities))
            if (entity.TryGetComponent(out EffectComponent? effect) && effect.InitialTurns != 0 && effect.RemainingTurns == effect.InitialTurns)
                return true;
        return false;
    }
}
