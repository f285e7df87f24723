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

        // These have no time limit, because the unit's view always calls back.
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

        /// <summary>Waits until the messages were played, for at least a frame.</summary>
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

        /// <summary>Waits until a unit has arrived, because it can act only then.</summary>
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

        /// <summary>Waits until the time of the event in the unit's current clip, whether or not the event is sent.</summary>
        /// <param name="index">The number of the event among those with the same name.</param>
        public IEnumerator WaitForGenericAnimationEvent(ABaseUnitView? unit, string genericParameter, bool delay1Frame = false, int index = 0, int recursive = 0)
        {
            if (delay1Frame) yield return null;
            // A dying unit doesn't finish its clip.
            if (unit is AUnitView { State: UnitState.Dying or UnitState.Dead } || GetState(unit) is not { Clip: { } clip } state) yield break;
            var events = GetEvents(clip, genericParameter);
            if (index >= events.Count)
            {
                // The clip may not have started yet, while the unit is still idle, walking or arriving. An attack that starts during the arrival has no event.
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

        /// <summary>Waits for an event that the unit has sent. Earlier events count as well, so they have to be cleared before the animation starts.</summary>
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

        // Additional routines. The visual ends only when they have ended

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

        /// <summary>Calculates the pause between objects that are created one after another, also if several of them fall into the same frame.</summary>
        public bool DoIHaveToWaitForSecondsFrameIndependent(float seconds, out float waitTime)
        {
            waitTime = Shared.Context.CurrentWaitTime += seconds;
            if (waitTime <= 0) return false;
            Shared.Context.CurrentWaitTime -= BattleTime.DeltaTime;
            waitTime = MathF.Max(Shared.Context.CurrentWaitTime, 0.0001f);
            return true;
        }

        public void ResetCurrentWaitTime() => Shared.Context.CurrentWaitTime = 0;

        /// <summary>Waits for the callback, or until the unit's view is gone.</summary>
        private static IEnumerator WaitForCall(AUnitView unitView, Action<Action> register)
        {
            var isDone = false;
            register(() => isDone = true);
            while (!isDone && !unitView.IsDisposed) yield return null;
        }

        private static IEnumerator Nothing() { yield break; }

        /// <summary>The unit's present state, or the one to which it is changing.</summary>
        private static StateInfo? GetState(ABaseUnitView? unit) =>
            unit?.PooledView?.animator is { Ready: true } animator ? animator.InTransition ? animator.Next : animator.Current : null;

        /// <summary>Returns the times of the events in seconds from the beginning of the clip.</summary>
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
