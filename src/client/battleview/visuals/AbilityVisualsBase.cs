using System.Collections;
using Engine;
using Engine.Views;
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

/// <summary>How an ability concerns somebody whom it does not strike.</summary>
public enum Concern { Help, Harm, Arrival, Move, Ground }

/// <summary>
/// Shows one use of an ability: it plays the messages of a group at the right moments. A recipe tells how; whatever it leaves out is played after it, so
/// that the board always ends up as the battle says. One instance may serve many uses, one after the other.
/// </summary>
public abstract partial class AbilityVisualsBase : AbilityVisualsActions
{
    private const float MaxExecutionTime = 20;

    [FromView(Optional = true)] public AbilitySoundConfig SoundConfig = null!;

    public AUnitView Caster { get; protected set; } = null!;
    public UnitView? CasterUnit => Caster as UnitView;

    /// <summary>What the ability was aimed at.</summary>
    public IBoardElementView? InitialTarget { get; protected set; }
    public EntityId InitialTargetId { get; protected set; }

    /// <summary>The groups that carry the damage, in the order of the stream.</summary>
    public List<GroupMessage> HitTargets { get; } = [];
    public GroupMessage RootGroup { get; private set; } = null!;

    /// <summary>The group that the queries search.</summary>
    public GroupMessage MainGroup { get; private set; } = null!;
    public Dictionary<VisualsInputType, object> Input { get; private set; } = [];

    /// <summary>Messages that this visual plays just now.</summary>
    internal int ActiveVisuals;

    private Action? _onFinished;
    private StoppableCoroutine? _timeCheckerCoroutine;
    private int _nextTargetToHit;

    /// <summary>Counts starts and stops: what an earlier execution has left behind changes nothing.</summary>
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

    // What a recipe provides
    protected virtual AbilityVisualsConfig Config => new();
    protected abstract IEnumerator ExecuteInternal();
    protected virtual GroupMessage? GetMainGroup() => RootGroup;
    public virtual AbilitySoundConfig? GetSoundConfigToUse() => SoundConfig;

    /// <summary>Whether <see cref="SoundConfig"/> is of no use, as the sounds come from elsewhere.</summary>
    public virtual bool HideSoundConfigInEditor() => false;

    /// <summary>Tells the player by name what the caster does.</summary>
    protected virtual void Announce() { }

    // Called where an attack has more blows than targets, and after a target was hit
    protected virtual IEnumerator OnTargetHitEventInternal() { yield break; }
    protected virtual IEnumerator OnTargetHitInternal(UnitView target, GroupMessage targetGroup) { yield break; }

    // For recipes that tell their targets apart by themselves: no other one asks
    protected virtual IEnumerator OnTargetHealInternal(UnitView target) { yield break; }
    protected virtual GroupMessage? GetTargetForNumberInternal(int number) => null;

    public bool IsExecuting() => _isExecuting;
    public bool HasOption(AbilityVisualsOption option) => (Config.Options & option) == option;
    public override string ToString() => $"{GetType().Name}(Status: {Status})";

    /// <summary>Plays the abilities that lie among the damage at once.</summary>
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

    /// <summary>Calls back once, possibly before it returns.</summary>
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
            // Whoever waits for the visuals goes on without them.
            if (_isExecuting) End();
        }
    }

    /// <summary>For a visual that another one will drive.</summary>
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

    /// <summary>Plays the rest of the group now, once. Recipes may call it early.</summary>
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

    // The end: stat changes, targets that were not hit, the rest of the group, stat changes again. Each waits for what the one before it has started.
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

    // Tells of visuals that take too long. They go on all the same.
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
    [FromView] public ActiveAbilityType AbilityType;

    /// <summary>What everybody can do needs no name.</summary>
    protected override void Announce()
    {
        if (EnumExt.TryParse(RootGroup.Source, out ActiveAbilityType type) && StaticBattleRules.ActiveAbility.IsActiveAbility(type)
            && StaticBattleRules.ActiveAbility.IsPlayerUsable(type)) Utils.Actions.Flyout.Ability(Caster, type.ToString(), isActive: true);
    }
}

/// <summary>The visuals of a passive ability.</summary>
public abstract class APassiveAbilityVisualsBase : AbilityMoves
{
    [FromView] public TriggeredAbilityType PassiveAbilityType;

    /// <summary>Only what is seen to do something, and what screens tell of the unit.</summary>
    protected override void Announce()
    {
        if (EnumExt.TryParse(RootGroup.Source, out TriggeredAbilityType type) && StaticBattleRules.TriggeredAbility.IsPlayerUsable(type))
        {
            if (HitTargets.Count > 0 || BringsAttacks || GetConcerned().Count > 0 && !IsHabit) Utils.Actions.Flyout.Ability(Caster, type.ToString(), isActive: false);
        }
        else if ((HitTargets.Count > 0 || BringsAttacks || !IsHabit && GetConcerned().Exists(other => other.How == Concern.Arrival)) && FindWhole(RootGroup.Source, type) is { } whole)
            Utils.Actions.Flyout.Ability(Caster, whole.Name, whole.IsActive);
    }

    /// <summary>What a unit has from the first moment on, only for itself or from the land, is told by its icons.</summary>
    protected bool IsHabit
    {
        get
        {
            for (IMessage? at = RootGroup; at != null; at = at.Parent)
                if (at is GroupMessage { Type: GroupType.System_StartMatch or GroupType.System_GameSetup or GroupType.AddUnit }) return Caster == null || GetConcerned().TrueForAll(other => other.Element == Caster);
            return false;
        }
    }

    /// <summary>A blow that comes later, or by an effect, belongs to an ability that players know.</summary>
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

/// <summary>For abilities without visuals of their own: the caster turns to its target and plays the ability's clip.</summary>
public sealed class DefaultVisuals : AActiveAbilityVisualsBase
{
    /// <summary>Otherwise the outcome is shown at once.</summary>
    public bool ShowAnimation = true;

    protected override AbilityVisualsConfig Config => new(ShowAnimation ? AbilityVisualsOption.None : AbilityVisualsOption.Skip);

    protected override IEnumerator ExecuteInternal()
    {
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        yield return Utils.Actions.Animate.PlayCasterActiveAbilityAnimation();
    }
}
