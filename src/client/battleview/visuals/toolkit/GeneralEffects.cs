using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Places effects and plays sweeps.</summary>
    public sealed class GeneralEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        private const float Circle = 2, FrameOfBatches = 0.016666f, Below = 0.01f;

        public void SetWorldPosition(SceneObject? effect, Vector3 position)
        {
            if (effect != null) effect.Transform.Position = position;
        }

        public void SetWorldRotation(SceneObject? effect, Quaternion rotation)
        {
            if (effect != null) effect.Transform.Rotation = rotation;
        }

        /// <summary>Calls an action for each message when the sweep passes its facing value, and for the remaining ones at the end. The messages are removed from the list.</summary>
        /// <param name="waitAtLeastFrame">Whether calls that fall into the same frame are spread over several frames, at the rate of 60 frames a second.</param>
        public IEnumerator SpawnWhenFacing(
            float swingTime, float maxArc, float minArc, bool leftToRight, List<IMessage> swingMessages, Action<IMessage> thingToSpawn,
            Dictionary<IMessage, float> facingValueSwing, bool waitAtLeastFrame = true)
        {
            if (minArc > maxArc) Log.Write(LogKind.Error, "Min Arc is greater than Max Arc!");
            for (float elapsed = 0; elapsed < swingTime; elapsed += BattleTime.DeltaTime)
            {
                var (from, to) = leftToRight ? (minArc - Below, maxArc) : (maxArc, minArc - Below);
                var (value, isRising) = (from + (to - from) * float.Clamp(elapsed / swingTime, 0, 1), leftToRight);
                if (value > Circle) (value, isRising) = (value - Circle, !isRising);
                else if (value < 0) (value, isRising) = (value + Circle, !isRising);

                var batch = int.Max(1, (int)MathF.Round(BattleTime.SmoothDeltaTime / FrameOfBatches));
                // Messages without a facing value come at the end of the sweep.
                var passed = swingMessages.FindAll(
                    message => facingValueSwing.TryGetValue(message, out var facing) && (isRising ? value >= facing : value <= facing));
                for (var i = 0; i < passed.Count; i++)
                {
                    thingToSpawn(passed[i]);
                    if (waitAtLeastFrame && i % batch == 0) yield return null;
                }
                swingMessages.RemoveAll(passed.Contains);
                yield return null;
            }
            foreach (var message in swingMessages.ToArray()) thingToSpawn(message);
        }
    }
}
