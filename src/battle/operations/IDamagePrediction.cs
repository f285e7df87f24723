namespace KalnBattle;

/// <summary>Predicts attacks, healing and repairs. Only methods whose comment says so draw random numbers.</summary>
public interface IDamagePrediction
{
    HealPredictionResult PredictHeal(IEntity caster, IEntity? casterTile, IEntity target, int amount, HealScope healScope);
    StealPredictionResult PredictStealStat(
        IEntity target, List<List<IEntity>> beneficiaryGroups, StatType targetStatType, StatType benefitStatType, StatAddMode statAddMode, int amount,
        Func<int, int>? amountConversion = null);
    RepairPredictionResult PredictRepair(IEntity caster, IEntity target, UnitPosition casterPosition, int amount, HealScope healScope);
    ArmorRestorePredictionResult PredictArmorRestore(IEntity caster, IEntity target, int amount, DamageType? armorType);
    DamagePredictionResult PredictNormalAttack(IEntity attacker, UnitPosition attackerPosition, IEntity defender, bool bypassArmor);
    DamagePredictionResult PredictAttack(AttackPredictionRequest request);

    /// <summary>Predicts an attack. The functions and actions run while the attacker is simulated at its position, with the effects there.</summary>
    DamagePredictionResult PredictAttack(
        AttackPredictionRequest request, Func<int> damage, Func<int> hits, Action? prePredictionAction = null, Action? postPredictionAction = null);

    int CalculateAbilityDamage(
        int damage, IEntity attacker, IEntity? attackerTile, IEntity defender, AbilityOrEffect abilityOrEffect, AbilityOrEffect? triggeringAbilityOrEffect,
        DamageType damageType, DamageProfile damageProfile, int hitIndex);
    int CalculateDirectDamage(int damage, IEntity target, bool hitsMultipleMembers);

    /// <summary>Picks a damage from the range. Draws a random number.</summary>
    int RandomlyResolveMinMaxDamage(MinMaxDamage minMaxDamage);

    /// <inheritdoc cref="RandomlyResolveMinMaxDamage"/>
    MachineHitInfo ResolveMachineHit(IEntity defender, int destroyChance);

    /// <summary>The chance of a critical hit, in percent.</summary>
    int GetCritChance(IEntity attacker, IEntity defender, AbilityOrEffect? abilityOrEffect = null);

    /// <summary>Decides whether the hit is critical. May draw a random number.</summary>
    CritDamageInfo CalculateCriticalDamage(IEntity attacker, IEntity defender, int currentDamage, bool forceCritical, AbilityOrEffect abilityOrEffect);

    /// <summary>Resolves evasion, blocks, shield and armour for one hit. May draw random numbers.</summary>
    DamageAppliedResult CalculateDamageOperation(IEntity attacker, IEntity defender, DealDamageInfo dealDamageInfo);

    int GetAttackHits(IEntity attacker, IEntity defender, AbilityExecutionContext abilityExecutionContext, int weaponHits);
    int GetDefaultAttackHits(IEntity attacker, int weaponHits, bool isMelee);
    int GetKnockback(IEntity target);
    bool IsOverkill(
        IEntity target, int healthDamage, bool isCritical, bool forceOverkill, int? targetHealthBeforeAttack = null, int? minimumHealth = null);
    int GetGroupUnitRemainingMemberCount(int initialHealth, int totalMembers, int currentHealth);
    int GetGroupUnitMaxHealthWithRemainingMembers(int initialHealth, int totalMembers, int aliveMembers);
    int GetMachineDestroyChance(IEntity attacker, IEntity defender, int destroyChance);
}

/// <summary>The parameters for predicting one hit.</summary>
public struct AttackPredictionRequest
{
    public AbilityOrEffect? TriggeringAbilityOrEffect;

    /// <summary>The ability that strikes; the triggering one when null.</summary>
    public AbilityOrEffect? CurrentAbilityOrEffect;

    public IEntity Attacker;

    /// <summary>The attacker's position; its current one when null.</summary>
    public UnitPosition? AttackerPosition;

    public IEntity Defender;

    /// <summary>The damage; 0 when null.</summary>
    public int? Damage;

    /// <summary>The damage profile; the battle's default when null.</summary>
    public DamageProfile? DamageProfile;

    public bool BypassArmor;
    public bool ForceOverkill;
    public bool IsCrit;

    /// <summary>Whether the damage is spread into a range.</summary>
    public bool UseDamageSpread;

    /// <summary>The place of the hit in its attack, from 0.</summary>
    public int HitIndex;

    /// <summary>The defender's health before the attack; its current health when null.</summary>
    public int? DefenderInitialHealth;

    public DamagePredictionDamage? PreviousHitsPrediction;

    /// <summary>The highest damage of the hit.</summary>
    public int? Max;
}
