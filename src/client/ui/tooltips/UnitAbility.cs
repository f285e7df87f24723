using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>An ability of a unit, as the battle's interface and the input need it.</summary>
public interface IUnitAbility
{
    string Id { get; }
    bool IsRegularAttack { get; }
    bool IsRegularHeal { get; }
    bool IsRegularRepair { get; }
    bool IsActiveAbilityAndNotRegularAttack { get; }
    bool IsRegularAttackOrHealOrRepair { get; }
    bool IsActiveAbility { get; }
    bool IsTriggeredAbility { get; }

    /// <summary>The ability if it is active; null otherwise.</summary>
    ActiveAbility? ActiveAbility { get; }

    /// <summary>The ability if it is passive; null otherwise.</summary>
    TriggeredAbility? TriggeredAbility { get; }
    bool IsBlocked { get; }
    bool CanStillBeUsed { get; }
    bool IsDisabled { get; }
    int CooldownTurns { get; }
    bool HasEnoughAmmo { get; }
    bool IsInCooldown { get; }

    /// <summary>The effect that blocks the ability, or that has blocked it last.</summary>
    EffectType BlockedReason { get; }
    void Block(EffectType reason);
    void Unblock();
    AbilityState State { get; }

    /// <summary>The configuration with the present state. Each call returns a new object.</summary>
    StatefulAbilityConfiguration AbilityConfiguration { get; }
}

public sealed class ActiveAbility(
    string id, ActiveAbilityType type, TargetingOptions targetingOptions, AbilityState abilityState, AbilityConfiguration abilityConfiguration, int? ammoCost)
{
    private readonly AbilityConfiguration _abilityConfiguration = abilityConfiguration;
    private AbilityState? _overrideState;

    public string Id { get; } = id;
    public ActiveAbilityType Type { get; } = type;
    public TargetingOptions TargetingOptions { get; } = targetingOptions;
    public AbilityState AbilityState { get; private set; } = abilityState;
    public bool CanStillBeUsed { get; private set; } = true;
    public bool IsDisabled { get; private set; }
    public int CooldownTurns { get; private set; }

    /// <summary>The ammunition that the ability uses; null for none.</summary>
    public int? AmmoCost { get; } = ammoCost;
    public bool HasEnoughAmmo { get; private set; } = true;
    public bool AllowedOnlyBeforeMove { get; } = (targetingOptions.Rules & TargetingRule.CasterHasNotMoved) != 0;
    public bool TargetIncludesFreeTile { get; } = targetingOptions.Rules.HasTargetFreeTileRule();

    public bool IsInCooldown => CooldownTurns > 0;
    public bool IsSelfCasting => TargetingOptions.IsSelfCasting;
    public bool IsTileTargeting => TargetingOptions.IsTileTargeting;

    /// <summary>Whether the ability needs a tile with an enemy on it.</summary>
    public bool IsAimedBelowEnemy => (TargetingOptions.Rules & TargetingRule.TargetTileHasEnemyUnit) != 0;

    /// <summary>Whether a unit has to be chosen as the target, and not only a tile.</summary>
    public bool IsAimedAtSomebody => !IsSelfCasting && (!IsTileTargeting || IsAimedBelowEnemy);

    /// <summary>Whether the unit acts from its present place, without moving before.</summary>
    public bool BlocksMovement => AllowedOnlyBeforeMove || TargetIncludesFreeTile && IsTileTargeting;

    /// <summary>Whether the chosen tile lies beside the unit, and only decides the direction or the place.</summary>
    public bool IsAimedBeside => IsTileTargeting && TargetIncludesFreeTile && TargetingOptions.Range.OverrideRange == 1;
    public bool IsMachineTargeting => TargetingOptions.IsMachineTargeting;
    public bool IsActorTargeting => TargetingOptions.IsActorTargeting;
    public bool IsEnemyTargeting => TargetingOptions.IsEnemyTargeting || IsAimedBelowEnemy;
    public StatefulAbilityConfiguration AbilityConfiguration => new(_overrideState ?? AbilityState, _abilityConfiguration);

    public void UpdateUsage(bool canStillBeUsed) => CanStillBeUsed = canStillBeUsed;
    public void UpdateDisabled(bool isDisabled) => IsDisabled = isDisabled;
    public void UpdateAbilityState(AbilityState state) => AbilityState = state;
    public void UpdateCooldown(int turns) => CooldownTurns = turns;
    public void UpdateHasEnoughAmmo(bool enough) => HasEnoughAmmo = enough;

    /// <summary>Replaces the state for the values of the configuration. The ability's own state is unchanged.</summary>
    public void SetOverrideState(AbilityState state) => _overrideState = state;
    public void RemoveOverrideState() => _overrideState = null;
}

public sealed class TriggeredAbility(
    string id, TriggeredAbilityType type, AbilityState state, AbilityConfiguration abilityConfiguration, List<PossibleReward>? possibleLoot)
{
    private readonly AbilityConfiguration _config = abilityConfiguration;
    private readonly List<PossibleReward>? _possibleLoot = possibleLoot;

    public string Id { get; } = id;
    public TriggeredAbilityType Type { get; } = type;
    public AbilityState State { get; private set; } = state;
    public StatefulAbilityConfiguration AbilityConfiguration => new(State, _config, _possibleLoot);

    public void UpdateAbilityState(AbilityState state) => State = state;
}

/// <inheritdoc/>
public sealed class UnitAbility : IUnitAbility
{
    public UnitAbility(
        ActiveAbilityType activeAbilityType, TargetingOptions targetingOptions, AbilityState abilityState, AbilityConfiguration abilityConfiguration,
        int initialCooldown, int? ammoCost)
    {
        IsRegularAttack = StaticBattleRules.ActiveAbility.IsRegularAttack(activeAbilityType);
        IsRegularHeal = StaticBattleRules.ActiveAbility.IsRegularHeal(activeAbilityType);
        IsRegularRepair = StaticBattleRules.ActiveAbility.IsRegularRepair(activeAbilityType);
        ActiveAbility = new(activeAbilityType.ToString(), activeAbilityType, targetingOptions, abilityState, abilityConfiguration, ammoCost);
        InitialCooldown = initialCooldown;
    }

    public UnitAbility(
        TriggeredAbilityType triggeredAbilityType, AbilityState abilityState, AbilityConfiguration abilityConfiguration, List<PossibleReward>? possibleLoot) =>
        TriggeredAbility = new(triggeredAbilityType.ToString(), triggeredAbilityType, abilityState, abilityConfiguration, possibleLoot);

    public ActiveAbility? ActiveAbility { get; }
    public TriggeredAbility? TriggeredAbility { get; }
    public string Id => ActiveAbility?.Id ?? TriggeredAbility!.Id;
    public bool IsActiveAbility => ActiveAbility != null;
    public bool IsTriggeredAbility => TriggeredAbility != null;
    public bool IsRegularAttack { get; }
    public bool IsRegularHeal { get; }
    public bool IsRegularRepair { get; }
    public bool IsRegularAttackOrHealOrRepair => IsRegularAttack || IsRegularHeal || IsRegularRepair;
    public bool IsActiveAbilityAndNotRegularAttack => IsActiveAbility && !IsRegularAttackOrHealOrRepair;
    public bool IsBlocked { get; private set; }
    public EffectType BlockedReason { get; private set; }

    /// <summary>The cooldown at the start of the battle.</summary>
    public int InitialCooldown { get; set; }

    public bool CanStillBeUsed => ActiveAbility?.CanStillBeUsed ?? true;
    public bool IsDisabled => ActiveAbility?.IsDisabled ?? false;
    public int CooldownTurns => ActiveAbility?.CooldownTurns ?? 0;
    public bool IsInCooldown => CooldownTurns > 0;

    /// <summary>Always true for passive abilities.</summary>
    public bool HasEnoughAmmo => ActiveAbility?.HasEnoughAmmo ?? true;
    public AbilityState State => ActiveAbility?.AbilityState ?? TriggeredAbility!.State;
    public StatefulAbilityConfiguration AbilityConfiguration => ActiveAbility?.AbilityConfiguration ?? TriggeredAbility!.AbilityConfiguration;

    public void Block(EffectType reason) => (IsBlocked, BlockedReason) = (true, reason);
    public void Unblock() => IsBlocked = false;
}
