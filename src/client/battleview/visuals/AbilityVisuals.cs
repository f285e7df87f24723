#nullable disable annotations // anyone who takes part may be missing
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>What every recipe for a visual offers: the battle's services, projectiles, routines of its own.</summary>
public abstract class AbilityVisualsActions : Behaviour
{
    /// <summary>The unit that the visual acts with unless told otherwise.</summary>
    public AUnitView DefaultUnit { get; protected set; }

    /// <summary>Ends what the visual does. Nobody is called back.</summary>
    public virtual void Stop() { }
    public virtual void Dispose() { }
}

[Flags]
public enum AbilityVisualsOption
{
    None = 0,
    CanHandleDeadCasterUnit = 1,
    CanHandleNullCasterUnit = 2,
    NeedsAtLeastOneHitTarget = 4,
    NeedsAtLeastOneExtraAttackStep = 16,
    Skip = 32,
    NeedsAtLeastOneChangePositionStep = 64,
    IgnoreHitTiles = 128,
    NeedsAtLeastOneHealInfoStep = 512,
    NeedsAtLeastOneChangeStatStep = 1024,
    NeedsInitialUnitTarget = 2048,
    NeedsInitialTarget = 4096,
    DoesntWaitForAllIdleUnitsAfterExecution = 8192,
    DoesntWaitForIdleCasterBeforeExecution = 16384,
    NeedsNormalAttackVisuals = 32768,
}

/// <summary>Shows one use of an ability: it plays the messages of a group at the right moments.</summary>
public abstract class AbilityVisualsBase : AbilityVisualsActions
{
    public AUnitView Caster { get; protected set; }

    public virtual void Init(
        IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IKalnGameViews views, IVisualBattleQuery query,
        Effects effects, GroupMessage groupQueue, Dictionary<VisualsInputType, object> input, IStateMachineActions stateMachineAction) { }

    /// <summary>Calls back once, possibly before it returns.</summary>
    public virtual void Execute(Action onFinished) => onFinished?.Invoke();

    /// <summary>For a visual that another one will drive.</summary>
    public virtual void PrepareExecution() { }
    public virtual bool IsExecuting() => false;
    public virtual bool HasOption(AbilityVisualsOption option) => false;
}

/// <summary>The visuals of an active ability.</summary>
public abstract class AActiveAbilityVisualsBase : AbilityVisualsBase
{
    public ActiveAbilityType AbilityType;
}

/// <summary>The visuals of a passive ability.</summary>
public abstract class APassiveAbilityVisualsBase : AbilityVisualsBase
{
    public TriggeredAbilityType PassiveAbilityType;
}

/// <summary>The visuals of an effect, as long as something has it. Every operation with a callback calls it once.</summary>
public abstract class ATriggeredEffectVisualsBase : AbilityVisualsActions
{
    public EffectType EffectType;

    public virtual void Init(
        IKalnGameViews views, IVisualBattleQuery query, Effects effects, IFlyoutManager flyoutManager, Behaviour routineStarter, EntityId targetEntity,
        IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IStateMachineActions stateMachineActions) { }
    public virtual void UpdateTarget(EntityId targetEntity) { }
    public virtual void ReceiveEffect(StepMessage step, Action<StepMessage> onFinished) => onFinished?.Invoke(step);
    public virtual void LoseEffect(StepMessage step, Action<StepMessage> onFinished) => onFinished?.Invoke(step);
    public virtual void ActivateEffect(StepMessage step, Action<StepMessage> onFinished) => onFinished?.Invoke(step);
    public virtual void DeactivateEffect(StepMessage step, Action<StepMessage> onFinished) => onFinished?.Invoke(step);
    public virtual void UpdateEffect(StepMessage step, Action<StepMessage> onFinished) => onFinished?.Invoke(step);
    public virtual void UpdateEffectLevel(StepMessage step, Action<StepMessage> onFinished) => onFinished?.Invoke(step);
}

/// <summary>Effect visuals that show the extra hits of an effect.</summary>
public interface IAdditionalHitsEffectVisuals
{
    void ExecuteAdditionalHits(Action onFinished, GroupMessage group);
    void StopAdditionalAttack();
}

/// <summary>Effect visuals without special effects.</summary>
public sealed class DefaultTriggeredEffectVisuals : ATriggeredEffectVisualsBase;

/// <summary>The look of one weapon of a unit.</summary>
public sealed class WeaponVisualConfig;

/// <summary>An ability that looks like a normal attack.</summary>
public abstract class ANormalAttackLikeAbilityVisualsBase : AActiveAbilityVisualsBase;

/// <summary>Attacks with a weapon.</summary>
public abstract class AWeaponAttackAbilityVisualsBase : AActiveAbilityVisualsBase;
