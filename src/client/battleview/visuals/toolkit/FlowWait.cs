#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Waits for time, animations and units.</summary>
    public sealed class FlowWait(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public IEnumerator WaitForSeconds(float seconds, bool skipStatus = false) { yield break; }
        public IEnumerator WaitWhile(Func<bool> condition, float timeout = 2) { yield break; }
        public IEnumerator WaitWhileBattleObscured() { yield break; }
        public IEnumerator WaitForMoveToFinish(AUnitView unitView, bool waitForNextMove) { yield break; }
        public IEnumerator WaitForIdle(AUnitView unitView) { yield break; }
        public IEnumerator WaitForIdle(List<GroupMessage> spawnMessages) { yield break; }
        public IEnumerator WaitForCasterIsIdle() { yield break; }
        public IEnumerator WaitForAllHitTargetsAreIdle() { yield break; }
        public IEnumerator WaitForAbilityAnimationToFinish(AUnitView unitView) { yield break; }
        public IEnumerator WaitForCasterAbilityAnimationToFinish() { yield break; }
        public IEnumerator WaitForMessagesDoneExecuting<TMsg>(List<TMsg> messages) where TMsg : class, IMessage { yield break; }
        public IEnumerator WaitUntilEndOfCurrentTransition(ABaseUnitView unit) { yield break; }
        public IEnumerator WaitForNextAnimationTransition(ABaseUnitView unit) { yield break; }
        public IEnumerator WaitForGenericAnimationEvent(ABaseUnitView unit, string genericParameter, int index) { yield break; }
        public IEnumerator WaitForGenericAnimationEvent(
            ABaseUnitView unit, string genericParameter, bool delay1Frame = false, int index = 0, int recursive = 0) { yield break; }
        public IEnumerator WaitForGenericAnimationEventAny(
            ABaseUnitView unit, string[] genericParameters, float? customTimeout = null) { yield break; }
        public IEnumerator WaitForManagedCoroutines() { yield break; }
        public Routine StartManagedCoroutine(IEnumerator routine, Behaviour host) => default;
        public Routine StartManagedCoroutine(IEnumerator routine) => default;
        public bool AreCoroutinesStillRunning() => default;
        public bool IsCurrentlyInTransition(ABaseUnitView unit) => default;
        public int GetCountOfAnimationEvent(ABaseUnitView unit, string genericParameter) => default;
        public void ClearAnimationEvents(ABaseUnitView unit, string genericParameter) { }
        public bool DoIHaveToWaitForSecondsFrameIndependent(float seconds, out float waitTime) => (waitTime = default) != default;
        public void ResetCurrentWaitTime() { }
    }
}
