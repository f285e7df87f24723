namespace KalnBattle;

/// <summary>Tells what attacks, healing and repairs would do. Only what says so draws random numbers.</summary>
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

    /// <summary>The functions and actions run where the effects at the attacker's position hold.</summary>
    DamagePredictionResult PredictAttack(
        AttackPredictionRequest request, Func<int> damage, Func<int> hits, Action? prePredictionAction = null, Action? postPredictionAction = null);

    int CalculateAbilityDamage(
        int damage, IEntity attacker, IEntity? attackerTile, IEntity defender, AbilityOrEffect abilityOrEffect, AbilityOrEffect? triggeringAbilityOrEffect,
        DamageType damageType, DamageProfile damageProfile, int hitIndex);
    int CalculateDirectDamage(int damage, IEntity target, bool hitsMultipleMembers);

    /// <summary>Draws a number.</summary>
    int RandomlyResolveMinMaxDamage(MinMaxDamage minMaxDamage);

    /// <inheritdoc cref="RandomlyResolveMinMaxDamage"/>
    MachineHitInfo ResolveMachineHit(IEntity defender, int destroyChance);

    /// <summary>In percent.</summary>
    int GetCritChance(IEntity attacker, IEntity defender, AbilityOrEffect? abilityOrEffect = null);

    /// <summary>May draw a number.</summary>
    CritDamageInfo CalculateCriticalDamage(IEntity attacker, IEntity defender, int currentDamage, bool forceCritical, AbilityOrEffect abilityOrEffect);

    /// <summary>May draw numbers.</summary>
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

/// <summary>The question what one hit would do.</summary>
public struct AttackPredictionRequest
{
    public AbilityOrEffect? TriggeringAbilityOrEffect;

    /// <summary>The triggering one when absent.</summary>
    public AbilityOrEffect? CurrentAbilityOrEffect;

    public IEntity Attacker;

    /// <summary>Where the attacker stands when absent.</summary>
    public UnitPosition? AttackerPosition;

    public IEntity Defender;

    /// <summary>0 when absent.</summary>
    public int? Damage;

    /// <summary>The battle's default when absent.</summary>
    public DamageProfile? DamageProfile;

    public bool BypassArmor;
    public bool ForceOverkill;
    public bool IsCrit;

    /// <summary>Spreads the damage into a range.</summary>
    public bool UseDamageSpread;

    /// <summary>The place of the hit in its attack, from 0.</summary>
    public int HitIndex;

    /// <summary>The defender's health before the attack; what it has now when absent.</summary>
    public int? DefenderInitialHealth;

    public DamagePredictionDamage? PreviousHitsPrediction;

    /// <summary>The greatest damage of the hit.</summary>
    public int? Max;
}
