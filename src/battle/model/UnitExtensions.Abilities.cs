/*
 * Answers questions about the abilities, weapons and damage kinds of an entity by reading its
 * components and the static battle rules. Some methods test the kind of entity first and answer
 * None or false for the wrong kind, while others fetch a component directly and expect the entity
 * to have it. Lookups of an ability's state go from the general AbilityType to the overload for
 * active or triggered abilities, and the latter may lead back to an active one. The public
 * HasDamageProfile methods, for a living entity and for a plain configuration, share the private
 * helpers at the end.
 */
namespace KalnBattle;

public static partial class UnitExtensions
{
    /// <summary>The unit's normal attack; None for machines and other entities.</summary>
    public static ActiveAbilityType GetNormalAttackType(this IEntity unit) =>
        unit.IsUnit() ? unit.GetComponent<ActiveAbilityComponent>().NormalAttackType : ActiveAbilityType.None;

    /// <summary>The machine's primary ability; None for other entities.</summary>
    public static ActiveAbilityType GetMachinePrimaryAbilityType(this IEntity machine) =>
        machine.IsMachine() ? machine.GetComponent<ActiveAbilityComponent>().PrimaryMachineAbilityType : ActiveAbilityType.None;

    /// <inheritdoc cref="GetMachinePrimaryAbilityType"/>
    public static ActiveAbilityType GetMachineSecondaryAbilityType(this IEntity machine) =>
        machine.IsMachine() ? machine.GetComponent<ActiveAbilityComponent>().SecondaryMachineAbilityType : ActiveAbilityType.None;

    /// <summary>
    /// When abilityType holds no active ability the left side is null, which matches no type, so
    /// the answer is false.
    /// </summary>
    public static bool IsMachinePrimaryAbilityType(this IEntity unit, AbilityType abilityType) =>
        abilityType.ActiveAbility == unit.GetMachinePrimaryAbilityType();

    /// <summary>Whether an effect blocks the unit's abilities or, when asked for, also its normal attack.</summary>
    public static bool HasAbilitiesBlocked(this IEntity unit, bool includeNormalAttack)
    {
        // Entities that are not actors count as not blocked, and their ability component is not
        // asked for.
        if (!unit.IsActor()) return false;
        var abilities = unit.GetComponent<ActiveAbilityComponent>();
        return includeNormalAttack ? abilities.NormalAttackIsBlocked() : abilities.ActiveAbilitiesAreBlocked();
    }

    public static bool IsAbilityBlocked(this IEntity unit, ActiveAbilityType abilityType)
    {
        // The order of the cases decides which block applies. Regular attacks follow the normal
        // attack block, even for machines; then a machine's primary ability has a block of its
        // own; everything else, a machine's secondary ability included, follows the general block
        // on active abilities.
        if (StaticBattleRules.ActiveAbility.IsRegularAttack(abilityType)) return unit.HasAbilitiesBlocked(includeNormalAttack: true);
        if (unit.IsMachine() && abilityType == unit.GetMachinePrimaryAbilityType())
            return unit.GetComponent<ActiveAbilityComponent>().MachinePrimaryAbilityIsBlocked();
        return unit.HasAbilitiesBlocked(includeNormalAttack: false);
    }

    /// <summary>Whether the unit has used up at least one of its abilities.</summary>
    public static bool UsedUpActiveAbility(this IEntity unit) =>
        unit.IsUnit() && unit.GetComponent<ActiveAbilityComponent>().GetUsedAbilities().Count > 0;

    public static bool HasUnusedAbility(this IEntity unit, ActiveAbilityType activeAbilityType) =>
        unit.IsUnit() && unit.GetComponent<ActiveAbilityComponent>().HasUnusedAbility(activeAbilityType);

    /// <summary>Whether the actor has ever used the ability in this battle. The actor must have the ability.</summary>
    public static bool HasUsedAbility(this IEntity actor, ActiveAbilityType activeAbilityType) =>
        actor.GetComponent<ActiveAbilityComponent>().Abilities[activeAbilityType].TotalUsageCount > 0;

    /// <summary>Whether the actor has used the ability this turn. The actor must have the ability.</summary>
    public static bool HasUsedAbilityThisTurn(this IEntity actor, ActiveAbilityType activeAbilityType, IMatchState state) =>
        actor.GetComponent<ActiveAbilityComponent>().Abilities[activeAbilityType].UnresetedLastTurnUsed ==
        state.GetMatchTurn().GetAmountOfTurnsEnded(0);

    /// <summary>
    /// The active ability is looked at first, and the triggered one only when there is no active
    /// one. With neither, the result is null.
    /// </summary>
    public static AbilityState? GetAbilityState(this IEntity unit, AbilityType abilityType) =>
        abilityType.ActiveAbility is { } active ? unit.GetAbilityState(active)
        : abilityType.TriggeredAbility is { } triggered ? unit.GetAbilityState(triggered)
        : null;

    /// <summary>The state that counts now; null when the unit does not have the ability.</summary>
    public static AbilityState? GetAbilityState(this IEntity unit, ActiveAbilityType abilityType) =>
        unit.GetComponent<ActiveAbilityComponent>().GetOrNull(abilityType)?.AbilityState;

    /// <summary>The state of the ability. An ability that takes its configuration from another one has the state of that one.</summary>
    public static AbilityState? GetAbilityState(this IEntity unit, TriggeredAbilityType abilityType)
    {
        // Follows the chain of abilities that lend each other their configuration. If A takes its
        // configuration from B and the unit has no state for A, the next round looks for B. The
        // chain ends at None, so the rules must not let it run in a circle, or this loop would not
        // finish.
        while (true)
        {
            var active = StaticBattleRules.TriggeredAbility.GetActiveAbilityUsedForConfig(abilityType);
            // A link to an active ability settles the search, even when the unit lacks that
            // ability and the result is null.
            if (active != ActiveAbilityType.None) return unit.GetAbilityState(active);
            // The unit's own state is tried before the link to another triggered ability, so it
            // takes precedence when it exists.
            if (unit.TryGetComponent(out TriggeredAbilityComponent? abilities) && abilities.GetAbilityState(abilityType) is { } state) return state;
            abilityType = StaticBattleRules.TriggeredAbility.GetTriggeredAbilityUsedForConfig(abilityType);
            if (abilityType == TriggeredAbilityType.None) return null;
        }
    }

    public static int GetAbilityStatModification(this IEntity unit, AbilityVarOrConst type) =>
        unit.GetComponent<ActiveAbilityModificationsComponent>().Get(type);

    public static bool HasTriggeredAbility(this IEntity unit, TriggeredAbilityType triggeredAbilityType) =>
        unit.GetComponent<TriggeredAbilityComponent>().HasAbility(triggeredAbilityType);

    public static bool HasActiveAbility(this IEntity unit, ActiveAbilityType activeAbilityType) =>
        unit.GetComponent<ActiveAbilityComponent>().Abilities.Contains(activeAbilityType);

    public static List<UnitSpecificBehaviourType> GetUnitSpecificBehaviours(this IEntity unit) =>
        unit.GetComponent<TriggeredAbilityComponent>().Behaviours;

    public static bool IsPowerUp(this IEntity unit)
    {
        // Goes through the unit's abilities and asks the rules about each, whereas GetPowerUp goes
        // through the list in the rules and asks the unit.
        foreach (var ability in unit.GetComponent<TriggeredAbilityComponent>().Abilities)
            if (StaticBattleRules.TriggeredAbility.IsPowerUp(ability.Type))
                return true;
        return false;
    }

    /// <summary>The first power-up ability that the unit has, in the order of the rules; null when the unit is no power-up.</summary>
    public static TriggeredAbilityType? GetPowerUp(this IEntity unit)
    {
        if (!unit.IsPowerUp()) return null;
        // When a unit has several power-ups, the order of this list picks the result, not the
        // order in which the unit got them.
        foreach (var powerUp in StaticBattleRules.TriggeredAbility.GetPowerUps())
            if (unit.HasTriggeredAbility(powerUp))
                return powerUp;
        // Reached only for a type that IsPowerUp accepts but GetPowerUps does not list.
        return null;
    }

    public static bool IsLikeExplosive(this IEntity unit) =>
        unit.HasTrait(UnitTrait.Explodes) ||
        unit.HasTriggeredAbility(TriggeredAbilityType.BigBadaBoom) || unit.HasTriggeredAbility(TriggeredAbilityType.BigBadaBoomReworked);

    /// <summary>
    /// Null is allowed and gives false, so the result of a failed lookup can be passed in directly.
    /// </summary>
    public static bool HasAnyWeapon(this IEntity? unit) => unit != null && unit.GetComponent<WeaponsComponent>().Weapons.Count > 0;

    public static bool HasRangedWeapon(this IEntity? unit, int? minRange = null) =>
        unit != null && unit.GetComponent<WeaponsComponent>().HasRangedWeapon(minRange);

    /// <summary>
    /// The trait is enough by itself, so a unit can count as ranged without a ranged weapon.
    /// </summary>
    public static bool IsRanged(this IEntity unit) => unit.HasTrait(UnitTrait.Ranged) || unit.HasRangedWeapon();

    /// <summary>Whether a weapon or an ability of the unit deals this kind of damage.</summary>
    public static bool HasDamageProfile(this IEntity unit, IAbilitiesDatabase abilitiesDatabase, DamageProfileType damageProfileType)
    {
        // Entities without a weapons component are accepted and go on to the ability checks; the
        // two ability components are expected to be there.
        if (unit.TryGetComponent(out WeaponsComponent? weapons) && HasDamageProfile(weapons.Weapons, damageProfileType)) return true;
        foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
            if (HasDamageProfile(abilitiesDatabase, ability.AbilityName, damageProfileType))
                return true;
        // Looks up the configuration id rather than the bare type, so the variant that the unit
        // has decides the answer.
        foreach (var ability in unit.GetComponent<TriggeredAbilityComponent>().Abilities)
            if (HasDamageProfile(abilitiesDatabase, ability.ConfigId, damageProfileType))
                return true;
        return false;
    }

    /// <inheritdoc cref="HasDamageProfile(IEntity, IAbilitiesDatabase, DamageProfileType)"/>
    public static bool HasDamageProfile(this UnitConfiguration unit, IAbilitiesDatabase abilitiesDatabase, DamageProfileType damageProfileType)
    {
        if (HasDamageProfile(unit.Weapons, damageProfileType)) return true;
        foreach (var ability in unit.ActiveAbilities)
            if (HasDamageProfile(abilitiesDatabase, ability, damageProfileType))
                return true;
        // The cast to TriggeredAbilityConfigId selects the helper for triggered abilities.
        foreach (var ability in unit.PassiveAbilities)
            if (HasDamageProfile(abilitiesDatabase, (TriggeredAbilityConfigId)ability, damageProfileType))
                return true;
        return false;
    }

    /// <summary>
    /// Relies on RegisterReceivedDamage having made an entry and on ResetReceivedDamageThisTurn
    /// clearing it between turns. Entities without a UnitComponent, such as machines, give false.
    /// </summary>
    public static bool HasTakenDamageOfDamageProfileThisTurn(this IEntity unit, DamageProfileType damageProfileType) =>
        unit.TryGetComponent(out UnitComponent? component) && component.ReceiveDamageTypeThisTurn.ContainsKey(damageProfileType);

    /// <summary>
    /// Asks with onlyActive set to false, unlike HasFriendlyFire. Entities that are not units give
    /// false before any effect is looked up.
    /// </summary>
    public static bool IsAttackMaxOutDamage(this IEntity attacker, IMatchState state) =>
        attacker.IsUnit() && attacker.HasEffect(state, EffectType.ZudedoRuDava_MaxOutDamage, onlyActive: false);

    public static bool HasFriendlyFire(this IEntity unit, IMatchState state) =>
        unit.HasEffect(state, EffectType.FriendlyFire, onlyActive: true);

    public static bool IsNonAttacking(this IEntity unit) => unit.HasTrait(UnitTrait.NonAttacking);

    /// <summary>Whether the unit can't harm its enemies: it has no attack, and no ability left that works without one.</summary>
    public static bool IsUseless(this IEntity unit)
    {
        // Any attack value above 0 settles the answer, whatever abilities the unit has.
        if (unit.GetStat(StatType.Attack, StatPart.Current) > 0) return false;
        // TrueForAll is true for an empty list, so a unit with attack 0 and no unused ability is
        // useless. With attack 0 and only an unused regular attack that needs the attack stat it
        // is useless too, but one other unused ability makes the answer false.
        return unit.GetComponent<ActiveAbilityComponent>().GetUnusedAbilities().TrueForAll(ability =>
            StaticBattleRules.ActiveAbility.IsRegularAttack(ability.AbilityName) &&
            StaticBattleRules.ActiveAbility.IsRegularAttackThatNeedAttackStat(ability.AbilityName));
    }

    private static bool HasDamageProfile(IReadOnlyList<WeaponProfile> weapons, DamageProfileType damageProfileType)
    {
        for (var i = 0; i < weapons.Count; i++)
            if (weapons[i].DamageProfileType == damageProfileType)
                return true;
        return false;
    }

    /// <summary>
    /// A missing ability or configuration makes the expression null, and comparing with true turns
    /// that into false.
    /// </summary>
    private static bool HasDamageProfile(IAbilitiesDatabase abilitiesDatabase, ActiveAbilityType ability, DamageProfileType damageProfileType) =>
        abilitiesDatabase.GetActive(ability)?.Config?.ContainsDamageProfile(damageProfileType) == true;

    private static bool HasDamageProfile(IAbilitiesDatabase abilitiesDatabase, TriggeredAbilityConfigId configId, DamageProfileType damageProfileType)
    {
        // One configuration id can lead to several abilities, and a single match is enough. Null
        // entries and abilities without a configuration are passed over.
        foreach (var ability in abilitiesDatabase.GetTriggered(configId))
            if (ability?.Config?.ContainsDamageProfile(damageProfileType) == true)
                return true;
        return false;
    }
}
