/*
 * Stands in front of another IDamagePrediction and remembers the results of PredictNormalAttack,
 * while the other calculations are passed straight through with their arguments unchanged. A
 * normal attack is looked up by attacker, defender, attacker position and the armor flag; on a
 * miss the wrapped prediction works it out and the result is stored. Health and other stats are
 * not part of that lookup, so a stored result outlives changes to them until Invalidate is called.
 */
namespace KalnBattle;

/// <summary>Caches the predictions of normal attacks until the next message, even if units change before that.</summary>
public sealed class CachedDamagePrediction(IDamagePrediction wrappedDamagePrediction) : IDamagePrediction, ICached
{
    private readonly IDamagePrediction _wrappedDamagePrediction = wrappedDamagePrediction;
    /// <summary>
    /// Grows by one entry for each new combination of arguments and is only ever emptied as a
    /// whole; there is no way to drop the entries of a single unit.
    /// </summary>
    private readonly Dictionary<DamagePredictionKey, DamagePredictionResult> _cachedDamagePredictions = [];

    /// <summary>
    /// Clears the results held here and does not reach into the wrapped prediction. If that one
    /// also caches, it needs its own call.
    /// </summary>
    public void Invalidate() => _cachedDamagePredictions.Clear();

    public DamagePredictionResult PredictNormalAttack(IEntity attacker, UnitPosition attackerPosition, IEntity defender, bool bypassArmor)
    {
        // The key must contain each argument that can change the result. For example, asking for
        // the same attacker, defender and position with bypassArmor false and then true makes two
        // entries; without the flag, the second call would get the first answer. An argument added
        // to this method belongs in the key as well.
        var key = new DamagePredictionKey(attacker.Id, defender.Id, attackerPosition, bypassArmor);
        // After a hit the wrapped prediction is not called at all. If the defender loses health
        // between two equal calls, the second still returns the numbers from before the loss.
        if (!_cachedDamagePredictions.TryGetValue(key, out var prediction))
        {
            prediction = _wrappedDamagePrediction.PredictNormalAttack(attacker, attackerPosition, defender, bypassArmor);
            // Reached only when the wrapped call has returned, so an exception there leaves no
            // entry and the next call tries again.
            _cachedDamagePredictions[key] = prediction;
        }
        return prediction;
    }

    /// <summary>
    /// Not stored: the amount, the scope and the caster's tile also shape the request, and the key
    /// type used above has no place for them.
    /// </summary>
    public HealPredictionResult PredictHeal(IEntity caster, IEntity? casterTile, IEntity target, int amount, HealScope healScope) =>
        _wrappedDamagePrediction.PredictHeal(caster, casterTile, target, amount, healScope);
    public StealPredictionResult PredictStealStat(
        IEntity target, List<List<IEntity>> beneficiaryGroups, StatType targetStatType, StatType benefitStatType, StatAddMode statAddMode, int amount,
        Func<int, int>? amountConversion = null) =>
        _wrappedDamagePrediction.PredictStealStat(target, beneficiaryGroups, targetStatType, benefitStatType, statAddMode, amount, amountConversion);
    public RepairPredictionResult PredictRepair(IEntity caster, IEntity target, UnitPosition casterPosition, int amount, HealScope healScope) =>
        _wrappedDamagePrediction.PredictRepair(caster, target, casterPosition, amount, healScope);
    public ArmorRestorePredictionResult PredictArmorRestore(IEntity caster, IEntity target, int amount, DamageType? armorType) =>
        _wrappedDamagePrediction.PredictArmorRestore(caster, target, amount, armorType);
    public DamagePredictionResult PredictAttack(AttackPredictionRequest request) => _wrappedDamagePrediction.PredictAttack(request);
    /// <summary>
    /// A stored answer would be wrong here even for equal arguments, because the caller's functions
    /// and actions would then not be run. Forwarding leaves it to the wrapped prediction when to
    /// call them.
    /// </summary>
    public DamagePredictionResult PredictAttack(
        AttackPredictionRequest request, Func<int> damage, Func<int> hits, Action? prePredictionAction = null, Action? postPredictionAction = null) =>
        _wrappedDamagePrediction.PredictAttack(request, damage, hits, prePredictionAction, postPredictionAction);
    public int CalculateAbilityDamage(
        int damage, IEntity attacker, IEntity? attackerTile, IEntity defender, AbilityOrEffect abilityOrEffect, AbilityOrEffect? triggeringAbilityOrEffect,
        DamageType damageType, DamageProfile damageProfile, int hitIndex) =>
        _wrappedDamagePrediction.CalculateAbilityDamage(
            damage, attacker, attackerTile, defender, abilityOrEffect, triggeringAbilityOrEffect, damageType, damageProfile, hitIndex);
    public int CalculateDirectDamage(int damage, IEntity target, bool hitsMultipleMembers) =>
        _wrappedDamagePrediction.CalculateDirectDamage(damage, target, hitsMultipleMembers);
    /// <summary>
    /// Forwarded on each call, so two calls with the same range are resolved separately and are not
    /// tied to one earlier outcome.
    /// </summary>
    public int RandomlyResolveMinMaxDamage(MinMaxDamage minMaxDamage) => _wrappedDamagePrediction.RandomlyResolveMinMaxDamage(minMaxDamage);
    public MachineHitInfo ResolveMachineHit(IEntity defender, int destroyChance) => _wrappedDamagePrediction.ResolveMachineHit(defender, destroyChance);
    public int GetCritChance(IEntity attacker, IEntity defender, AbilityOrEffect? abilityOrEffect = null) =>
        _wrappedDamagePrediction.GetCritChance(attacker, defender, abilityOrEffect);

    public CritDamageInfo CalculateCriticalDamage(
        IEntity attacker, IEntity defender, int currentDamage, bool forceCritical, AbilityOrEffect abilityOrEffect) =>
        _wrappedDamagePrediction.CalculateCriticalDamage(attacker, defender, currentDamage, forceCritical, abilityOrEffect);
    public DamageAppliedResult CalculateDamageOperation(IEntity attacker, IEntity defender, DealDamageInfo dealDamageInfo) =>
        _wrappedDamagePrediction.CalculateDamageOperation(attacker, defender, dealDamageInfo);
    public int GetAttackHits(IEntity attacker, IEntity defender, AbilityExecutionContext abilityExecutionContext, int weaponHits) =>
        _wrappedDamagePrediction.GetAttackHits(attacker, defender, abilityExecutionContext, weaponHits);
    public int GetDefaultAttackHits(IEntity attacker, int weaponHits, bool isMelee) =>
        _wrappedDamagePrediction.GetDefaultAttackHits(attacker, weaponHits, isMelee);
    public int GetKnockback(IEntity target) => _wrappedDamagePrediction.GetKnockback(target);
    /// <summary>
    /// The two optional values are passed on as null when the caller leaves them out, so what a
    /// missing value means is decided in the wrapped prediction and not here.
    /// </summary>
    public bool IsOverkill(
        IEntity target, int healthDamage, bool isCritical, bool forceOverkill, int? targetHealthBeforeAttack = null, int? minimumHealth = null) =>
        _wrappedDamagePrediction.IsOverkill(target, healthDamage, isCritical, forceOverkill, targetHealthBeforeAttack, minimumHealth);
    public int GetGroupUnitRemainingMemberCount(int initialHealth, int totalMembers, int currentHealth) =>
        _wrappedDamagePrediction.GetGroupUnitRemainingMemberCount(initialHealth, totalMembers, currentHealth);
    public int GetGroupUnitMaxHealthWithRemainingMembers(int initialHealth, int totalMembers, int aliveMembers) =>
        _wrappedDamagePrediction.GetGroupUnitMaxHealthWithRemainingMembers(initialHealth, totalMembers, aliveMembers);
    public int GetMachineDestroyChance(IEntity attacker, IEntity defender, int destroyChance) =>
        _wrappedDamagePrediction.GetMachineDestroyChance(attacker, defender, destroyChance);
}
