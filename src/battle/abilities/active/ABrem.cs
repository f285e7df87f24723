/*
 * Resolves a normal attack around a single weapon lookup, FindAttackWeapon, which target
 * validation, damage prediction and execution all go through. When a weapon is found, execution
 * announces it, deals the damage in an atomic group and then evaluates the abilities that react to
 * a normal attack. Prediction follows a separate path: it fills the entities with the state of the
 * hit and asks BattleQuery for the numbers. Subclasses adjust the damage, hits, spread or target
 * through the virtual methods, or call the protected steps in their own order.
 */
namespace KalnBattle;

/// <summary>The regular attack of a unit with the weapon that fits the target. The damage profile and the number of hits come from the weapon, the damage of each hit from the unit.</summary>
public abstract class ABrem_NormalAttackAbility(TargetingOptions targetingOptions, AbilityAttackType abilityAttackType)
    : ANormalAttackAbility(targetingOptions, abilityAttackType)
{
    /// <summary>The damage of one hit.</summary>
    public virtual IAmountFormula AttackAmount(AbilityState abilityState) => DSL.NormalAttackDamage(DSL.Caster);

    public override DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor)
    {
        var weapon = FindAttackWeapon(entities);
        // With no weapon, or no data for its damage profile, the prediction is still a regular
        // result, built from 0 damage and 1 hit, so callers need no null check.
        if (weapon == null || BattleQuery.GetDamageProfile(weapon.DamageProfileType)?.Value is not { } profile)
            return BattleQuery.GetAttackPrediction(
                entities.Caster, entities.Target, entities.CasterPosition, AbilityType, static () => 0, static () => 1, bypassArmor);
        // The amount formula is evaluated against these entities, so the hit index and damage
        // profile have to be set before the prediction runs.
        entities.HitIndex = 0;
        entities.DamageProfile = weapon.DamageProfileType;
        var amount = AttackAmount(abilityState);
        // Uses the average amount, so the forecast doesn't depend on a damage roll.
        var prediction = BattleQuery.GetAttackPrediction(
            entities, () => amount.CalculateAverage(entities), () => BattleQuery.GetAttackHits(entities.Caster, entities.Target, AbilityType, weapon.Hits),
            bypassArmor, profile, entities.Target.GetStat(StatType.Health, StatPart.Current));
        // Stored before the additional hits are collected, because that call receives the same
        // entities and can then read the damage per hit.
        entities.IndividualHitDamage = prediction.IndividualHitDamage;
        // Disposed when the method returns, which is after the return expression has used it.
        using var additionalHits = GetAdditionalHitsFromEffectsForPrediction(entities, weapon.DamageProfileType);
        return AddAdditionalHitsToPrediction(entities, prediction, weapon.DamageProfileType, additionalHits);
    }

    /// <summary>Attacks with the weapon that fits. Nothing happens when none does.</summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        if (FindAttackWeapon(entities) is { } weapon) ExecuteWithWeapon(abilityState, entities, weapon);
    }

    /// <summary>
    /// Decides by the tile lists alone and ignores the target entity; a null weapon is what makes
    /// the target invalid.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        FindAttackWeapon(caster, casterTiles, targetTiles) != null ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;

    // Parts that subclasses change

    protected virtual TargetsSelector GetTarget() => DSL.Target;
    protected virtual bool UseDamageSpread() => true;
    /// <summary>
    /// Read only when the damage behaviour is built; PredictAttack passes weapon.Hits to
    /// BattleQuery itself.
    /// </summary>
    protected virtual IAmountFormula AttackHits(AbilityState abilityState, WeaponProfile attackWeapon) => DSL.Direct(attackWeapon.Hits);

    /// <summary>Further behaviour after the damage, in the same attack.</summary>
    protected virtual AbilityBehaviour GetCustomNormalAttackBehaviour(AbilityState abilityState) => DSL.Nothing();

    // Steps that subclasses can combine in another way

    protected WeaponProfile? FindAttackWeapon(AbilityEntities entities) => FindAttackWeapon(entities.Caster, entities.CasterPosition.Tiles, entities.Target);

    protected WeaponProfile? FindAttackWeapon(IEntity caster, List<IEntity>? casterTiles, IEntity target) =>
        BattleQuery.GetAttackWeaponForDefaultNormalAttack(caster, casterTiles, target)?.Value;

    protected WeaponProfile? FindAttackWeapon(IEntity caster, List<IEntity>? casterTiles, List<IEntity> targetTiles) =>
        BattleQuery.GetAttackWeaponForDefaultNormalAttack(caster, casterTiles, targetTiles)?.Value;

    /// <param name="useSpecial">Whether the attack is displayed in its special form.</param>
    protected void ExecuteWithWeapon(AbilityState abilityState, AbilityEntities entities, WeaponProfile attackWeapon, bool useSpecial = false)
    {
        ExecuteInformWeapon(attackWeapon, entities, useSpecial);
        ExecuteNormalAttack(abilityState, entities, attackWeapon);
        ExecuteTriggerAbilities(entities, attackWeapon);
    }

    /// <param name="useSpecial">Whether a special form of the attack follows.</param>
    protected void ExecuteInformWeapon(WeaponProfile attackWeapon, AbilityEntities entities, bool useSpecial) =>
        Execute(DSL.InformWeapon(attackWeapon, useSpecial), entities);

    /// <summary>
    /// The AttackInAtomicGroup abilities are evaluated inside the group, right after the damage,
    /// and so before the NormalAttack ones of ExecuteTriggerAbilities.
    /// </summary>
    protected void ExecuteNormalAttack(AbilityState abilityState, AbilityEntities entities, WeaponProfile attackWeapon) => ExecuteAtomic(
        GetAttackDamageBehaviour(abilityState, entities, attackWeapon, GetTarget())
        & DSL.EvaluateAbilities(EventTriggerType.AttackInAtomicGroup, immediately: true),
        entities, GroupType.NormalAttack_AtomicDamage);

    /// <summary>
    /// Works on a copy that carries the weapon's damage profile, so the caller's entities keep
    /// their own.
    /// </summary>
    protected void ExecuteTriggerAbilities(AbilityEntities entities, WeaponProfile attackWeapon) =>
        Execute(DSL.EvaluateAbilities(EventTriggerType.NormalAttack), entities with { DamageProfile = attackWeapon.DamageProfileType });

    protected AbilityBehaviour GetAttackDamageBehaviour(
        AbilityState abilityState, AbilityEntities entities, WeaponProfile attackWeapon, ITargetsSelector target)
    {
        var profile = DSL.Direct(attackWeapon.DamageProfileType);
        var damage = DSL.AttackDamage(
            DSL.Caster, DSL.Target, AttackAmount(abilityState), profile, AttackHits(abilityState, attackWeapon), AbilityType,
            new AttackDamageBehaviourOptions { UseDamageSpread = UseDamageSpread() });
        // The order matters: main damage, then the subclass's behaviour, then additional hits with
        // the same damage profile. Those hits are attributed to the current ability or effect, or
        // to AbilityType if there is none.
        return DSL.Attack(
            DSL.Caster, target,
            damage & GetCustomNormalAttackBehaviour(abilityState)
            & DSL.ExecuteAdditionalHitsWithDamageProfileType(DSL.Caster, target, entities.CurrentAbilityOrEffect ?? AbilityType, profile));
    }
}
