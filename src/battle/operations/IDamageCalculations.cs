using KalnCore;

namespace KalnBattle;

/// <summary>The arithmetic of damage: blocks, evasion, critical hits, armour, shields and bonuses.</summary>
public interface IDamageCalculations
{
    List<BlockChanceInfo> CalculateBlockChances(IEntity attacker, IEntity defender, List<EntityId>? failedBlockIds);
    int CalculateEvasionChance(IEntity attacker, IEntity defender);
    BlockDamageInfo ApplyRandomBlockDamage(List<BlockChanceInfo> blockChances, int currentDamage);
    BlockDamageInfo ApplyRandomEvasion(int evasionChance, int currentDamage, IEntity attacker, IEntity defender);
    CritDamageInfo ApplyRandomCritDamage(int critChance, int critDamage, int currentDamage, IEntity attacker, IEntity defender);
    int ApplyBlockDamage(List<BlockChanceInfo> blockChances, int currentDamage);
    int ApplyCritDamage(int critDamage, int currentDamage, IEntity defender);
    bool CouldCrit(IEntity attacker);
    Fix64 CalculateMinDamage(Fix64 damage);
    Fix64 CalculateMaxDamage(Fix64 damage);
    int CalculateKnockbackDamage(Fix64 initialHealth);
    int CalculateDamageBlockedByArmor(int remainingArmor, Fix64 damage);
    int CalculateDamageBlockedByShield(int remainingShield, Fix64 damage, IEntity attacker, IEntity defender);
    int EnsureArmorDamageNotGreaterRemaining(int remainingArmor, Fix64 armorDamage);
    DamageModifiers CalculateAttackerModifiersForPrediction(IMatchState state, AbilityEntities entities);
    DamageModifiers CalculateDefenderModifiersForPrediction(IMatchState state, AbilityEntities entities);
    Fix64 CalculateBaseDamageWithModifiers(Fix64 baseDamage, Fix64 multiplier);
    Fix64 CalculateCappedModifiers(DamageModifiers modifiers, Fix64 baseDamage);
    DamageProfileType AdjustDamageProfileType(AbilityEntities entities);
}

/// <summary>All that changes the damage of an attack, gathered on one side of it. Copies share the three collections.</summary>
public struct DamageModifiers
{
    /// <summary>The product of all percentages.</summary>
    public Fix64 Multiplier;

    /// <summary>Points of damage added, less those subtracted.</summary>
    public Fix64 Addition;

    /// <summary>Percentage points of damage that pass armour, on the attacker's side.</summary>
    public Fix64 Piercing;

    /// <summary>Points of fixed armour to ignore, on the attacker's side.</summary>
    public Fix64 IgnoreArmor;

    /// <summary>Replaces the computed damage, on the attacker's side.</summary>
    public Fix64? Override;

    public List<CappedModifier> CappedModifiers;

    /// <summary>The bonuses that took part, for display.</summary>
    public List<DamageBonus> DamageBonusesForInfo;

    /// <summary>For each ability or effect that gave a bonus, the entities it comes from.</summary>
    public OrderedDictionary<AbilityOrEffect, List<IEntity>> ExtraDamageEntities;

    public static DamageModifiers Empty() => new()
    {
        Multiplier = Fix64.One,
        CappedModifiers = [],
        DamageBonusesForInfo = [],
        ExtraDamageEntities = [],
    };

    public void Add(Fix64 multiplier) => Multiplier *= multiplier;

    /// <param name="multiplier">That of the bonus, as a factor.</param>
    public void Add(in DamageBonus bonus, Fix64? multiplier = null)
    {
        if (multiplier is { } factor) Add(factor);
        if (bonus.Addition is { } addition) Addition += addition;
        if (bonus.Subtraction is { } subtraction) Addition -= subtraction;
        if (bonus.AbilityOrEffect is { } source) ExtraDamageEntities.AddSources(source, bonus.Sources);
        if (bonus.CapModifier is { } modifier) CappedModifiers.Add(new(modifier.Pct(), bonus.Cap ?? 0));
        if (multiplier != null || bonus.Addition != null || bonus.Subtraction != null || bonus.Direction != 0) DamageBonusesForInfo.Add(bonus);
    }
}

/// <param name="Modifier">A fraction.</param>
/// <param name="Cap">The greatest contribution, in either direction.</param>
public readonly record struct CappedModifier(Fix64 Modifier, Fix64 Cap);

/// <param name="Id">Where the block comes from.</param>
/// <param name="BlockChance">In percent.</param>
public readonly record struct BlockChanceInfo(EntityId Id, int BlockChance, int BlockDamage);

public struct BlockDamageInfo
{
    public int Damage;

    /// <summary>Also set for a hit that was evaded.</summary>
    public bool DidBlock;

    /// <summary>None until a block fails.</summary>
    public List<EntityId> FailedBlockIds;

    public void AddFailedBlockId(EntityId? id)
    {
        if (id is { } failed) (FailedBlockIds ??= []).Add(failed);
    }
}

public readonly record struct CritDamageInfo(int Damage, bool DidCrit);
