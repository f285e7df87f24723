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

/// <summary>All bonuses on one side of an attack, added up. Copies share the three collections.</summary>
public struct DamageModifiers
{
    /// <summary>The product of all multipliers.</summary>
    public Fix64 Multiplier;

    /// <summary>The points of damage added, less those subtracted.</summary>
    public Fix64 Addition;

    /// <summary>The damage that passes armour, in percentage points. Only the attacker's side has it.</summary>
    public Fix64 Piercing;

    /// <summary>The points of fixed armour that are ignored. Only the attacker's side has them.</summary>
    public Fix64 IgnoreArmor;

    /// <summary>The damage that replaces the computed one. Only the attacker's side has it.</summary>
    public Fix64? Override;

    public List<CappedModifier> CappedModifiers;

    /// <summary>The bonuses that were applied, for display.</summary>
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

    /// <param name="multiplier">The bonus's multiplier as a factor.</param>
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

/// <param name="Modifier">The change as a fraction of the damage.</param>
/// <param name="Cap">The highest amount of the change, in either direction.</param>
public readonly record struct CappedModifier(Fix64 Modifier, Fix64 Cap);

/// <param name="Id">The source of the block.</param>
/// <param name="BlockChance">The chance in percent.</param>
public readonly record struct BlockChanceInfo(EntityId Id, int BlockChance, int BlockDamage);

public struct BlockDamageInfo
{
    public int Damage;

    /// <summary>Whether the hit was blocked; also true for an evaded hit.</summary>
    public bool DidBlock;

    /// <summary>The blocks that failed; null until one does.</summary>
    public List<EntityId> FailedBlockIds;

    public void AddFailedBlockId(EntityId? id)
    {
        if (id is { } failed) (FailedBlockIds ??= []).Add(failed);
    }
}

public readonly record struct CritDamageInfo(int Damage, bool DidCrit);
