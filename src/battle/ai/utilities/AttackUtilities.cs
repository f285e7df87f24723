using KalnCore;

namespace KalnBattle.AI;

// Utilities for the use of an ability on a target, by its damage, kill, healing, repair or effect

/// <summary>Scores an attack by the share of health, shield and armour that it takes. Damage to friends counts as negative.</summary>
public sealed class DamageUtility : BaseUtility
{
    private static readonly Fix64 _maxHealthPctDmgUtility = 80;
    private static readonly Fix64 _maxHealthPctRemainingUtility = 20;
    private static readonly Fix64 _maxArmorPctUtility = 50;

    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase)
    {
        var prediction = utilityAttackCase.DamagePrediction!.Value;
        var target = utilityAttackCase.Target;
        Fix64 maxHealth = target.GetStat(StatType.Health, StatPart.Maximum), maxShield = target.GetStat(StatType.Shield, StatPart.Maximum);
        Fix64 maxArmor = (Fix64)target.GetStat(StatType.Armor, StatPart.Maximum) + 1;
        var max = maxHealth + 1 + maxShield + 1;
        var current = (Fix64)target.GetStat(StatType.Health, StatPart.Current) + 1 + target.GetStat(StatType.Shield, StatPart.Current) + 1;
        var dealt = (Fix64)(prediction.LimitedByMinHp ? prediction.CurrentHealth : prediction.AccurateHealthDamage.Avg) + prediction.AccurateShieldDamage.Avg;
        var dealtShare = Fix64.Clamp(dealt / max, Fix64.Zero, Fix64.One);
        var remainingShare = Fix64.Clamp((current - dealt) / max, Fix64.Zero, Fix64.One);
        var armorShare = Fix64.Min(prediction.AccurateArmorDamage.Avg, maxArmor) / maxArmor;
        var score = dealtShare * _maxHealthPctDmgUtility + (Fix64.One - remainingShare) * _maxHealthPctRemainingUtility
            + armorShare * _maxArmorPctUtility;
        return HarmsOwnSide(utilityAttackCase.Caster, target, State, Query, mindsEnemyShield: true) ? -score : score;
    }

    /// <summary>Whether the attack hits the caster's own side. For a caster with friendly fire, attacks on its former friends are right, and attacks on all others are wrong.</summary>
    /// <param name="mindsEnemyShield">Whether a friend with an enemy's shield may be attacked.</param>
    internal static bool HarmsOwnSide(IEntity caster, IEntity target, IMatchState state, IBattleQuery query, bool mindsEnemyShield)
    {
        bool isFriend = target.IsFriend(caster, state);
        if (caster != null && caster.HasFriendlyFire(state)) return !isFriend;
        return isFriend && !(mindsEnemyShield && target.HasEnemyShield()) && !query.AreUnitsFriendlyPossessedUnits(caster, target);
    }
}

public sealed class KillUnitUtility : BaseUtility
{
    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase)
    {
        var target = utilityAttackCase.Target;
        if (target.HasTrait(UnitTrait.Steppable)) return OK;
        var prediction = utilityAttackCase.DamagePrediction!.Value;
        var score = prediction.WillBeKill ? GetUtilityValue("DefinitelyKill") : prediction.MightBeKill ? GetUtilityValue("PossibleKill") : OK;
        return score != OK && DamageUtility.HarmsOwnSide(utilityAttackCase.Caster, target, State, Query, mindsEnemyShield: false) ? -score : score;
    }
}

/// <summary>Lowers the utility of attacks that hurt friends, in addition to the damage itself. So such an attack needs a much larger gain.</summary>
public sealed class SpareFriendsUtility : BaseUtility
{
    /// <summary>Whether weights are configured for it. Without them, damage to friends counts as much as the same damage to enemies, but negative.</summary>
    public static bool IsWanted(IUtilitiesDatabase utilities) =>
        utilities.GetUtilityConfig(UtilityType.SpareFriends, UtilityConfigCollectionType.Default).Count > 0;

    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase)
    {
        var target = utilityAttackCase.Target;
        if (target.HasTrait(UnitTrait.Steppable) || !DamageUtility.HarmsOwnSide(utilityAttackCase.Caster, target, State, Query, mindsEnemyShield: true)) return OK;
        var prediction = utilityAttackCase.DamagePrediction!.Value;
        return prediction.WillBeKill ? GetUtilityValue("DefinitelyKill")
            : prediction.MightBeKill ? GetUtilityValue("PossibleKill")
            : prediction.AccurateHealthDamage.Max > 0 && !IsPriceOfAbility(utilityAttackCase) ? GetUtilityValue("Hurt")
            : OK;
    }

    /// <summary>Whether the wound is the price that the caster pays for its ability. Such an ability would never be used if its price counted twice.</summary>
    private bool IsPriceOfAbility(UtilityAttackCase attack) =>
        attack.Target.Equals(attack.Caster) && attack.AbilityType?.ActiveAbility is { } type && AbilitiesDatabase.GetActive(type) is AActiveAbility { HurtsCaster: true };
}

public sealed class OverkillUnitUtility : BaseUtility
{
    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase)
    {
        var target = utilityAttackCase.Target;
        if (target.HasTrait(UnitTrait.Steppable)) return OK;
        var prediction = utilityAttackCase.DamagePrediction!.Value;
        var score = prediction.WillBeOverkill() ? GetUtilityValue("DefinitelyOverkill")
            : prediction.MightBeOverkill() ? GetUtilityValue("PossibleOverkill")
            : OK;
        return target.IsFriend(utilityAttackCase.Caster, State) ? -score : score;
    }
}

/// <summary>Scores a heal by the share of health that it restores. Healing enemies counts as negative, and heals by bosses count twice.</summary>
public sealed class HealUtility : BaseUtility
{
    private static readonly Fix64 _maxHealthPctHealUtility = 100;

    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase)
    {
        var target = utilityAttackCase.Target;
        var score = (Fix64)utilityAttackCase.HealPrediction!.Value.TotalHeal / ((Fix64)target.GetStat(StatType.Health, StatPart.Maximum) + 1)
            * _maxHealthPctHealUtility;
        if (!target.IsFriend(utilityAttackCase.Caster, State)) score = -score;
        return utilityAttackCase.Caster.IsBoss() ? score * 2 : score;
    }
}

/// <summary>Scores a repair by the shares of health and armour that it restores. The health of a boss is compared with the maximum of normal units.</summary>
public sealed class RepairedAmountUtility : BaseUtility
{
    private static readonly Fix64 _maxHealthPctHealUtility = 100;
    private static readonly Fix64 _maxArmorPctRepairUtility = 50;

    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateRepair(UtilityAttackCase utilityAttackCase)
    {
        var target = utilityAttackCase.Target;
        var prediction = utilityAttackCase.RepairPrediction!.Value;
        var health = (Fix64)(target.IsBoss() ? Query.GetHighestMaxHealthFromNoneBossConfig() : target.GetStat(StatType.Health, StatPart.Maximum)) + 1;
        var score = prediction.TotalHeal / health * _maxHealthPctHealUtility
            + prediction.TotalArmorRepair / ((Fix64)target.GetStat(StatType.Armor, StatPart.Maximum) + 1) * _maxArmorPctRepairUtility;
        return utilityAttackCase.Caster.IsBoss() ? score * 2 : score;
    }
}

/// <summary>Rejects targets that only a critical hit can damage, if the caster cannot land one.</summary>
public sealed class UnitCanBeDamagedUtility : BaseUtility
{
    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase) =>
        UnitCanBeDamaged(utilityAttackCase.Caster, utilityAttackCase.Target) ? OK : REJECT;

    public static bool UnitCanBeDamaged(IEntity caster, IEntity target) =>
        !target.HasTrait(UnitTrait.Impervious) || caster.GetStat(StatType.CriticalChance, StatPart.Current) != 0;
}

/// <summary>Allows attacks on one target only.</summary>
/// <param name="takeDirectly">Whether an attack on the target is chosen at once, without regard to other utilities.</param>
public sealed class OnlyCertainTargetUtility(IEntity target, bool takeDirectly) : BaseUtility
{
    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase) =>
        !target.Equals(utilityAttackCase.Target) ? REJECT : takeDirectly ? TAKE : OK;
}

/// <summary>Prefers attacks from positions that are not next to the target.</summary>
public sealed class PreferMovementAwayFromTargetUtility(IEntity target) : BaseUtility
{
    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase) =>
        Query.AreEntitiesAdjacent(utilityAttackCase.CasterTile, target) ? OK : BONUS;
}

public sealed class EnemyOnTerritoryUtility : BaseUtility
{
    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase) =>
        utilityAttackCase.Target.GetMainTile(State).IsTerritoryTile() ? GetUtilityValue("EnemyOnTerritoryTile") : OK;
}

/// <summary>Scores an effect that is added to a tile, and to the unit on it.</summary>
public sealed class AddedEffectUtility : BaseUtility
{
    private Dictionary<EffectType, Fix64> OnTile => field ??= GetUtilityValues<EffectType>();
    private Dictionary<EffectType, Fix64> OnUnit => field ??= GetUtilityValues<EffectType>("Unit_on_");

    /// <summary>Extra weights for effects on a friend's tile.</summary>
    private Dictionary<EffectType, Fix64> OnFriend => field ??= GetUtilityValues<EffectType>("Friend_on_");

    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase)
    {
        var type = utilityAttackCase.EffectType!.Value;
        var target = utilityAttackCase.Target;
        if (target.HasEffect(State, type, onlyActive: false)) return OK;
        var extra = Fix64.Zero;
        if (target.GetUnit(State) is { } unit && (StaticBattleRules.Effect.ExceptAffinity(type) is not { } excepted || !unit.HasAffinity(excepted)))
        {
            extra = OnUnit.GetValueOrDefault(type);
            if (unit.IsFriend(utilityAttackCase.Caster, State)) extra = OnFriend.GetValueOrDefault(type) - extra;
        }
        return OnTile.GetValueOrDefault(type) + extra;
    }
}

/// <summary>Lowers the utility of attacks on objects to a configured share.</summary>
public sealed class DislikeObjectsUtility : BaseUtility
{
    protected override bool NeedsWeights => false;

    public override Fix64? CalculateAttackModifier(UtilityAttackCase utilityAttackCase) =>
        utilityAttackCase.Target.HasTrait(UnitTrait.Object) ? GetUtilityValue("Object") / 100 : null;
}

/// <summary>Lowers the utility of attacks on environment units to a configured share.</summary>
public sealed class DislikeEnvironmentUnitsUtility : BaseUtility
{
    protected override bool NeedsWeights => false;

    public override Fix64? CalculateAttackModifier(UtilityAttackCase utilityAttackCase) =>
        utilityAttackCase.Target.CurrentOwnerIsEnvironment(State) ? GetUtilityValue("EnvironmentUnit") / 100 : null;
}

/// <summary>Always answers 0.</summary>
public sealed class AdjacentQuickSlashUtility : BaseUtility;
