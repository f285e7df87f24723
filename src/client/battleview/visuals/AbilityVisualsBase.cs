using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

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

/// <summary>How an ability affects a unit or a tile without hitting it.</summary>
public enum Concern { Help, Harm, Arrival, Move, Ground }

/// <summary>
/// Shows a single use of an ability by playing the messages of a group at the right moments. Subclasses decide how. Messages that they leave out are played at the end, so that the board always agrees with the battle. An instance can be used several times, but not at the same time.
/// </summary>
public abstract partial class AbilityVisualsBase : AbilityVisualsActions
{
    private const float MaxExecutionTime = 20;

    public AbilitySoundConfig SoundConfig = null!;

    public AUnitView Caster { get; protected set; } = null!;
    public UnitView? CasterUnit => Caster as UnitView;

    /// <summary>The target at which the ability was aimed.</summary>
    public IBoardElementView? InitialTarget { get; protected set; }
    public EntityId InitialTargetId { get; protected set; }

    /// <summary>The groups with the damage, in the order of the stream.</summary>
    public List<GroupMessage> HitTargets { get; } = [];
    public GroupMessage RootGroup { get; private set; } = null!;

    /// <summary>The group in which messages are searched.</summary>
    public GroupMessage MainGroup { get; private set; } = null!;
    public Dictionary<VisualsInputType, object> Input { get; private set; } = [];

    /// <summary>The number of messages that this visual is playing.</summary>
    internal int ActiveVisuals;

    private Action? _onFinished;
    private StoppableCoroutine? _timeCheckerCoroutine;
    private int _nextTargetToHit;

    /// <summary>The number of starts and stops, by which callbacks of an earlier use are recognised and ignored.</summary>
    private int _execution;
    private bool _isExecuting, _isExecutingRemainingMessages, _didFinishExecutingRemainingMessage, _finishVisualsAfterExecutingRemainingMessages;
    private float? _startingTime;
    private bool _timeOutLogged;

    public class AbilityVisualsConfig(AbilityVisualsOption options = AbilityVisualsOption.None, float secondsToWaitAfterVisuals = 0)
    {
        public AbilityVisualsConfig(float secondsToWaitAfterVisuals) : this(AbilityVisualsOption.None, secondsToWaitAfterVisuals) { }

        public AbilityVisualsOption Options = options;
        public float SecondsToWaitAfterVisuals = secondsToWaitAfterVisuals;
    }

    // Members for subclasses
    protected virtual AbilityVisualsConfig Config => new();
    protected abstract IEnumerator ExecuteInternal();
    protected virtual GroupMessage? GetMainGroup() => RootGroup;
    public virtual AbilitySoundConfig? GetSoundConfigToUse() => SoundConfig;

    /// <summary>Whether <see cref="SoundConfig"/> isn't used, because the sounds come from elsewhere.</summary>
    public virtual bool HideSoundConfigInEditor() => false;

    /// <summary>Shows the name of the ability to the player.</summary>
    protected virtual void Announce() { }

    // Called when an attack has more hits than targets, and after each hit
    protected virtual IEnumerator OnTargetHitEventInternal() { yield break; }
    protected virtual IEnumerator OnTargetHitInternal(UnitView target, GroupMessage targetGroup) { yield break; }

    // For subclasses that treat their targets differently. The base class doesn't call these
    protected virtual IEnumerator OnTargetHealInternal(UnitView target) { yield break; }
    protected virtual GroupMessage? GetTargetForNumberInternal(int number) => null;

    public bool IsExecuting() => _isExecuting;
    public bool HasOption(AbilityVisualsOption option) => (Config.Options & option) == option;
    public override string ToString() => $"{GetType().Name}(Status: {Status})";

    /// <summary>Prepares the visual for a group. Abilities between the damage messages are played at once.</summary>
    public virtual void Init(
        IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IKalnGameViews views, IVisualBattleQuery query,
        Effects effects, GroupMessage groupQueue, Dictionary<VisualsInputType, object> input, IStateMachineActions stateMachineAction)
    {
        Init(views, query, effects, stepHandlerFactory, groupHandlerFactory, stateMachineAction);
        RootGroup = groupQueue;
        MainGroup = GetMainGroup()!;
        if (MainGroup == null)
        {
            KalnViewLogger.Log(GetType().Name + " MainGroup is null", LogTopic.BattleVisuals, LogLevel.Warning);
            MainGroup = RootGroup;
        }
        (Input, ActiveVisuals, LastProjectileTargetPosition) = (input, 0, default);
        _isExecutingRemainingMessages = _didFinishExecutingRemainingMessage = _finishVisualsAfterExecutingRemainingMessages = false;
        ResetTimeCheck();
        ParseHitTargets();
    }

    /// <summary>Plays the ability, and calls back once, possibly before the method returns.</summary>
    public void Execute(Action onFinished)
    {
        _onFinished = onFinished;
        try
        {
            KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Executing ability visuals: {0}", GetType().Name);
            PrepareExecution();
            _execution++;
            _isExecuting = true;
            if (CanExecuteVisuals()) StartMainStoppableCoroutine(ExecuteRoutine(), WithinExecution(Finish));
            else Finish();
        }
        catch (Exception e) when (Views.HandleException(e) == HandleBattleExceptionResult.Handled)
        {
            // The previous use ends here, so that code that waits for it can continue.
            if (_isExecuting) End();
        }
    }

    /// <summary>Sets the caster and the target, for a visual that is controlled by another one.</summary>
    public void PrepareExecution()
    {
        DefaultUnit = Caster = Utils.Board.Units.GetActor(RootGroup.EntityId)!;
        (InitialTarget, InitialTargetId) = (null!, default);
        if (RootGroup.InitialTarget is { } target) (InitialTargetId, InitialTarget) = (target, Views.GetBoardElementView(target)!);
        if (Caster != null) SubscribeToAnimationEvents(Caster, Caster.UnitId);
    }

    public override void Stop()
    {
        base.Stop();
        _execution++;
        _isExecuting = false;
        UnsubscribeToAnimationEvents(Caster);
        StopMainStoppableCoroutine();
        StopTimeCheck();
        (_nextTargetToHit, _amountOfSeparateTasksRunning, OnProjectileHit) = (0, 0, null);
    }

    /// <summary>Plays all messages that are left. It has an effect only once, and subclasses can call it early.</summary>
    public void ExecuteRemainingMessages(ICollection<IMessage>? except = null)
    {
        if (_isExecutingRemainingMessages || _didFinishExecutingRemainingMessage) return;
        _isExecutingRemainingMessages = true;
        SequentialAction sequence = new();
        foreach (var message in RootGroup.GetAllRemaining(except))
            sequence.Enqueue(Utils.Flow.Tools.CreateQueueableMessageHandler(message).AsQueueableMessage(message));
        sequence.Start(WithinExecution(() =>
        {
            (_isExecutingRemainingMessages, _didFinishExecutingRemainingMessage) = (false, true);
            if (_finishVisualsAfterExecutingRemainingMessages) ContinueOrWait(FinishStatChanges);
        }));
    }

    public void ExecuteRemainingMessages(IEnumerable<GroupMessage> except) => ExecuteRemainingMessages([.. except]);

    protected override void OnFrame()
    {
        if (_isExecuting && Views.IsPaused) ResetTimeCheck();
    }

    protected override void OnPaused(bool paused) => ResetTimeCheck();
    protected override void OnQuit() => _isExecuting = false;

    private void ParseHitTargets()
    {
        HitTargets.Clear();
        TargetsHit = [];
        if (HasOption(AbilityVisualsOption.IgnoreHitTiles))
        {
            HitTargets.AddRange(MainGroup.GetGroupMessages(GroupType.Damage));
            return;
        }
        HitTargets.AddRange(MainGroup.GetGroupMessages([GroupType.Damage, GroupType.TileDamage]));
        foreach (var attack in MainGroup.GetGroupMessages(GroupType.NormalAttack_AtomicDamage))
        {
            foreach (var message in attack.Messages.ToArray())
            {
                if (message.Group is not { } group || !Utils.Stream.Messages.IsMessageNotExecutedAutomaticallyWhenParsingTargets(message)) continue;
                if (group.Type == GroupType.Ability_Power) Utils.Flow.Execute.ExecuteMessage(group);
                else HitTargets.Add(group);
            }
        }
    }

    private bool CanExecuteVisuals()
    {
        var options = Config.Options;
        bool Has(AbilityVisualsOption option) => (options & option) != 0;
        if (Has(AbilityVisualsOption.Skip)) return false;
        if (Caster == null ? !Has(AbilityVisualsOption.CanHandleNullCasterUnit) : Caster.IsDead() && !Has(AbilityVisualsOption.CanHandleDeadCasterUnit)) return false;
        if (Has(AbilityVisualsOption.NeedsAtLeastOneHitTarget) && HitTargets.Count == 0) return false;
        if (Has(AbilityVisualsOption.NeedsAtLeastOneChangePositionStep) && GetStepMessage(StepType.ChangePosition) == null) return false;
        if (Has(AbilityVisualsOption.NeedsAtLeastOneHealInfoStep) && GetStepMessage(StepType.HealInfo) == null) return false;
        if (Has(AbilityVisualsOption.NeedsAtLeastOneChangeStatStep) && GetStepMessage(StepType.ChangeStats) == null) return false;
        if (Has(AbilityVisualsOption.NeedsInitialUnitTarget) && InitialTarget is not UnitView) return false;
        return !Has(AbilityVisualsOption.NeedsInitialTarget) || InitialTarget != null;
    }

    private IEnumerator ExecuteRoutine()
    {
        StartCheckTimeCoroutine();
        if (Caster is { PauseMovement: true }) yield break;
        if (Caster != null && !HasOption(AbilityVisualsOption.DoesntWaitForIdleCasterBeforeExecution)) yield return Utils.Flow.Wait.WaitForIdle(Caster);
        GetSoundConfigToUse()?.OnExecute();
        if (!Caster!.IsNullOrDisposed()) Announce();
        var isDone = false;
        StartMainStoppableCoroutine(ExecuteInternal(), () => isDone = true);
        while (!isDone) yield return null;
        if (Utils.Flow.Wait.AreCoroutinesStillRunning()) yield return Utils.Flow.Wait.WaitForManagedCoroutines();
        if (!HasOption(AbilityVisualsOption.DoesntWaitForAllIdleUnitsAfterExecution))
        {
            while (IsAnyUnitBusy()) yield return null;
        }
        StopTimeCheck();
        while (_amountOfSeparateTasksRunning != 0) yield return null;
        if (Config.SecondsToWaitAfterVisuals is > 0 and var seconds) yield return BattleTime.WaitForSeconds(seconds);
    }

    private bool IsAnyUnitBusy()
    {
        foreach (var unit in Views.GetAllUnitViews())
        {
            if (unit.State is not (UnitState.Idle or UnitState.Dying or UnitState.Dead or UnitState.StartingHit or UnitState.Hit)) return true;
        }
        return false;
    }

    // The end: stat changes, targets that were not hit, the rest of the group, and stat changes again. Each part waits for the previous one.
    private void Finish()
    {
        ShowRemainingStatChanges();
        ContinueOrWait(() =>
        {
            HitAllUnhitTargets(enqueueFlyout: false);
            ContinueOrWait(FinishRemainingMessages);
        });
    }

    private void FinishRemainingMessages()
    {
        if (_didFinishExecutingRemainingMessage)
        {
            ContinueOrWait(FinishStatChanges);
            return;
        }
        _finishVisualsAfterExecutingRemainingMessages = true;
        ExecuteRemainingMessages();
    }

    private void FinishStatChanges()
    {
        ShowRemainingStatChanges();
        ContinueOrWait(End);
    }

    private void End()
    {
        var onFinished = _onFinished;
        _onFinished = null;
        Stop();
        onFinished?.Invoke();
    }

    private void ContinueOrWait(Action action)
    {
        if (ActiveVisuals < 1) action();
        else StartMainStoppableCoroutine(WaitForActiveVisuals(), WithinExecution(action));

        IEnumerator WaitForActiveVisuals()
        {
            while (ActiveVisuals >= 1)
            {
                yield return null;
                CheckTime();
            }
        }
    }

    private Action WithinExecution(Action action)
    {
        var execution = _execution;
        return () =>
        {
            if (execution == _execution) action();
        };
    }

    // Reports visuals that take too long. They are not stopped.
    private void StartCheckTimeCoroutine()
    {
        _timeCheckerCoroutine = new(CheckTimeForever(), Views.HandleException);
        Run(_timeCheckerCoroutine);

        IEnumerator CheckTimeForever()
        {
            while (true)
            {
                yield return BattleTime.WaitForSeconds(1);
                CheckTime();
            }
        }
    }

    private void CheckTime()
    {
        if (Query.HasTimeoutsDisabled()) return;
        if (Views.IsPaused) ResetTimeCheck();
        _startingTime ??= Clock.Now;
        if (Clock.Now - _startingTime <= MaxExecutionTime) return;
        if (!_timeOutLogged)
        {
            KalnViewLogger.Log(
                GetType().Name + "_FrozenVisualsException", LogTopic.BattleVisuals, LogLevel.Error,
                StackDict.New("maxExecutionTimeInS", MaxExecutionTime, "isBattleOver", Views.IsBattleOver(), "lastStatus", Status, "entity", Caster?.EntityId));
        }
        _timeOutLogged = true;
        StopTimeCheck();
    }

    private void ResetTimeCheck() => (_startingTime, _timeOutLogged) = (null, false);

    private void StopTimeCheck()
    {
        _timeCheckerCoroutine?.Stop();
        _timeCheckerCoroutine = null;
    }
}

/// <summary>The visuals of an active ability.</summary>
public abstract class AActiveAbilityVisualsBase : AbilityMoves
{
    public ActiveAbilityType AbilityType;

    /// <summary>Shows the ability's name, except for actions that all units have.</summary>
    protected override void Announce()
    {
        if (EnumExt.TryParse(RootGroup.Source, out ActiveAbilityType type) && StaticBattleRules.ActiveAbility.IsActiveAbility(type)
            && StaticBattleRules.ActiveAbility.IsPlayerUsable(type)) Utils.Actions.Flyout.Ability(Caster, type.ToString(), isActive: true);
    }
}

/// <summary>The visuals of a passive ability.</summary>
public abstract class APassiveAbilityVisualsBase : AbilityMoves
{
    public TriggeredAbilityType PassiveAbilityType;

    /// <summary>Shows the ability's name if it has a visible effect and is listed among the unit's abilities.</summary>
    protected override void Announce()
    {
        if (EnumExt.TryParse(RootGroup.Source, out TriggeredAbilityType type) && StaticBattleRules.TriggeredAbility.IsPlayerUsable(type))
        {
            if (HitTargets.Count > 0 || BringsAttacks || GetConcerned().Count > 0 && !IsHabit) Utils.Actions.Flyout.Ability(Caster, type.ToString(), isActive: false);
        }
        else if ((HitTargets.Count > 0 || BringsAttacks || !IsHabit && GetConcerned().Exists(other => other.How == Concern.Arrival)) && FindWhole(RootGroup.Source, type) is { } whole)
            Utils.Actions.Flyout.Ability(Caster, whole.Name, whole.IsActive);
    }

    /// <summary>Whether the effect exists from the unit's first moment on, or comes from the environment. The unit's icons show such effects already.</summary>
    protected bool IsHabit
    {
        get
        {
            for (IMessage? at = RootGroup; at != null; at = at.Parent)
                if (at is GroupMessage { Type: GroupType.System_StartMatch or GroupType.System_GameSetup or GroupType.AddUnit }) return Caster == null || GetConcerned().TrueForAll(other => other.Element == Caster);
            return false;
        }
    }

    /// <summary>Returns the ability to which a delayed attack or the action of an effect belongs, because players know only that one.</summary>
    private static (string Name, bool IsActive)? FindWhole(string? source, TriggeredAbilityType type)
    {
        if (StaticBattleRules.TriggeredAbility.GetActiveAbilityUsedForConfig(type) is not ActiveAbilityType.None and var active) return (active.ToString(), true);
        if (StaticBattleRules.TriggeredAbility.GetTriggeredAbilityUsedForConfig(type) is not TriggeredAbilityType.None and var passive) return (passive.ToString(), false);
        if (type != TriggeredAbilityType.None || source == null) return null;
        var name = source.Split('_')[0];
        if (name.EndsWith("Attack", StringComparison.Ordinal)) name = name[..^"Attack".Length];
        return EnumExt.TryParse(name, out TriggeredAbilityType of) && StaticBattleRules.TriggeredAbility.IsPlayerUsable(of) ? (name, false) : null;
    }
}

/// <summary>The visuals for abilities without their own. The caster turns to his target and plays the clip of the ability.</summary>
public sealed class DefaultVisuals : AActiveAbilityVisualsBase
{
    /// <summary>Whether the clip is played. If not, the result is shown at once.</summary>
    public bool ShowAnimation = true;

    protected override AbilityVisualsConfig Config => new(ShowAnimation ? AbilityVisualsOption.None : AbilityVisualsOption.Skip);

    protected override IEnumerator ExecuteInternal()
    {
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        yield return Utils.Actions.Animate.PlayCasterActiveAbilityAnimation();
    }
}
