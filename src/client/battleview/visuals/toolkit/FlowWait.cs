using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Waits for time, animations and units.</summary>
    public sealed class FlowWait(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public const float ANIMATION_TIMEOUT = 5;
        private const float GenericEventTimeout = 2, ObscuredTimeout = 10, LongestArrival = 0.5f;
        private const string GenericEvent = "Generic_Event", Idle = "idle";

        [SuppressMessage("Style", "IDE0060", Justification = "Nobody is told what the ability does.")]
        public IEnumerator WaitForSeconds(float seconds, bool skipStatus = false) => BattleTime.WaitForSeconds(seconds);

        public IEnumerator WaitWhile(Func<bool> condition, float timeout = 2)
        {
            for (var left = timeout; condition() && left > 0; left -= BattleTime.DeltaTime) yield return null;
        }

        public IEnumerator WaitWhileBattleObscured() => WaitWhile(Query.IsBattleObscured, ObscuredTimeout);

        // These have no limit: the unit's view calls back in any case.
        public IEnumerator WaitForMoveToFinish(AUnitView unitView, bool waitForNextMove) => unitView.IsNullOrDisposed()
            ? Nothing()
            : WaitForCall(unitView, done => unitView.RegisterOnFinishedMovement(done, waitForNextMove));
        public IEnumerator WaitForIdle(AUnitView unitView) => unitView.IsNullOrDisposed() ? Nothing() : WaitForCall(unitView, done => unitView.RegisterOnIdle(_ => done()));
        public IEnumerator WaitForAbilityAnimationToFinish(AUnitView unitView) => unitView.IsNullOrDisposed()
            ? Nothing()
            : WaitForCall(unitView, done => unitView.RegisterOnFinishedAttack(_ => done()));

        public IEnumerator WaitForIdle(List<GroupMessage> spawnMessages)
        {
            foreach (var message in spawnMessages) yield return WaitForIdle(Utils.Board.Units.Get(message)!);
        }

        public IEnumerator WaitForCasterIsIdle() => WaitForIdle(Caster);
        public IEnumerator WaitForAllHitTargetsAreIdle() => WaitForIdle(Shared.AbilityContext?.HitTargets ?? []);
        public IEnumerator WaitForCasterAbilityAnimationToFinish() => WaitForAbilityAnimationToFinish(Caster);

        /// <summary>Takes a frame at least.</summary>
        public IEnumerator WaitForMessagesDoneExecuting<TMsg>(List<TMsg> messages) where TMsg : class, IMessage
        {
            bool isDone;
            do
            {
                isDone = messages.TrueForAll(message => message.WasExecuted);
                yield return null;
            }
            while (!isDone);
        }

        /// <summary>Whoever has only just arrived begins a moment later what he was told to do.</summary>
        public IEnumerator WaitWhileArriving(ABaseUnitView unit) => WaitWhile(() => GetState(unit) is { Clip: { } clip } && IsArriving(clip), LongestArrival);

        public IEnumerator WaitUntilEndOfCurrentTransition(ABaseUnitView? unit)
        {
            while (IsCurrentlyInTransition(unit)) yield return null;
        }

        public IEnumerator WaitForNextAnimationTransition(ABaseUnitView unit)
        {
            yield return WaitUntilEndOfCurrentTransition(unit);
            while (unit?.PooledView?.animator is { Ready: true } animator && !animator.InTransition && animator.Current.Clip is { } clip && !IsIdle(clip)) yield return null;
        }

        public IEnumerator WaitForGenericAnimationEvent(ABaseUnitView? unit, string genericParameter, int index) =>
            WaitForGenericAnimationEvent(unit, genericParameter, false, index);

        /// <summary>Waits until the event of the clip that plays now is due; for that, the event need not come.</summary>
        /// <param name="index">Which of the events of that name.</param>
        public IEnumerator WaitForGenericAnimationEvent(ABaseUnitView? unit, string genericParameter, bool delay1Frame = false, int index = 0, int recursive = 0)
        {
            if (delay1Frame) yield return null;
            // The dying do not finish what they began.
            if (unit is AUnitView { State: UnitState.Dying or UnitState.Dead } || GetState(unit) is not { Clip: { } clip } state) yield break;
            var events = GetEvents(clip, genericParameter);
            if (index >= events.Count)
            {
                // The unit may still stand idle or end its walk. Whoever strikes while it arrives does so without drawing back.
                var isArriving = IsArriving(clip);
                if (recursive <= 1 && (IsIdle(clip) || isArriving || clip.Name.Contains("move", StringComparison.Ordinal)))
                    yield return WaitForGenericAnimationEvent(unit, genericParameter, true, index, recursive + 1);
                else if (!IsIdle(clip) && !isArriving) Log.Write(LogKind.Error, $"Could not find generic animation event of index {index} for animation {clip.Name}");
                yield break;
            }
            var speed = MathF.Abs(state.Speed);
            if (speed == 0) yield break;
            var due = (state.Speed > 0 ? events[index] / speed : state.Length / speed - events[index]) - state.Length * state.NormalizedTime / speed;
            if (due > BattleTime.SmoothDeltaTime) yield return WaitForSeconds(due);
        }

        /// <summary>Waits for an event that the unit has sent, however long ago: forget the old ones before the animation starts.</summary>
        public IEnumerator WaitForGenericAnimationEventAny(ABaseUnitView? unit, string[] genericParameters, float? customTimeout = null)
        {
            if (unit == null)
            {
                Log.Write(LogKind.Warning, "Unit does not exist when trying to wait for animation events");
                yield break;
            }
            for (var left = customTimeout ?? GenericEventTimeout; left > 0; left -= BattleTime.DeltaTime)
            {
                if (Array.Exists(genericParameters, unit.CachedAnimationEvents.Contains)) yield break;
                yield return null;
            }
            Log.Write(LogKind.Warning, $"Generic Animation Event for unit {unit.EntityId} timed out");
        }

        // Routines beside the recipe: the visual waits for them before it finishes.

        public IEnumerator WaitForManagedCoroutines()
        {
            while (AreCoroutinesStillRunning()) yield return null;
        }

        public Routine StartManagedCoroutine(IEnumerator routine, Behaviour host)
        {
            var started = host.Run(routine);
            if (!started.Done) Shared.Context.Coroutines.Add(started);
            return started;
        }

        public Routine StartManagedCoroutine(IEnumerator routine) => StartManagedCoroutine(routine, Shared.Context);

        public bool AreCoroutinesStillRunning()
        {
            Shared.Context.Coroutines.RemoveAll(static routine => routine.Done);
            return Shared.Context.Coroutines.Count > 0;
        }

        public bool IsCurrentlyInTransition(ABaseUnitView? unit) => unit?.PooledView?.animator is { InTransition: true };
        public int GetCountOfAnimationEvent(ABaseUnitView? unit, string genericParameter) =>
            GetState(unit) is { Clip: { } clip } ? GetEvents(clip, genericParameter).Count : 0;
        public void ClearAnimationEvents(ABaseUnitView? unit, string genericParameter) => unit?.CachedAnimationEvents.RemoveAll(name => name == genericParameter);

        /// <summary>Spaces out what is spawned one after another, also where several fall into one frame.</summary>
        public bool DoIHaveToWaitForSecondsFrameIndependent(float seconds, out float waitTime)
        {
            waitTime = Shared.Context.CurrentWaitTime += seconds;
            if (waitTime <= 0) return false;
            Shared.Context.CurrentWaitTime -= BattleTime.DeltaTime;
            waitTime = MathF.Max(Shared.Context.CurrentWaitTime, 0.0001f);
            return true;
        }

        public void ResetCurrentWaitTime() => Shared.Context.CurrentWaitTime = 0;

        /// <summary>Also over when the unit's view is gone.</summary>
        private static IEnumerator WaitForCall(AUnitView unitView, Action<Action> register)
        {
            var isDone = false;
            register(() => isDone = true);
            while (!isDone && !unitView.IsDisposed) yield return null;
        }

        private static IEnumerator Nothing() { yield break; }

        /// <summary>The state that the unit is in, or is changing to.</summary>
        private static StateInfo? GetState(ABaseUnitView? unit) =>
            unit?.PooledView?.animator is { Ready: true } animator ? animator.InTransition ? animator.Next : animator.Current : null;

        /// <summary>Seconds from the clip's start.</summary>
        private static List<float> GetEvents(Clip clip, string name)
        {
            List<float> times = [];
            foreach (var (time, method, argument) in clip.Events)
            {
                if (method == GenericEvent && argument as string == name) times.Add(time);
            }
            return times;
        }

        private static bool IsArriving(Clip clip) => clip.Name.Contains("spawn", StringComparison.Ordinal);
        private static bool IsIdle(Clip clip) => clip.Name.Contains(Idle, StringComparison.Ordinal);
    }
}
