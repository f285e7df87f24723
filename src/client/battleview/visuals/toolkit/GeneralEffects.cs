using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Where effects stand, and sweeps.</summary>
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

        /// <summary>
        /// Calls for each message when a sweep passes its facing value, and for what is left at the end. Takes the messages that it passes out of the list.
        /// </summary>
        /// <param name="waitAtLeastFrame">Spreads what falls into one frame over several, as many a frame as there would be at 60 frames a second.</param>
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
                // Without a facing value the end of the sweep serves.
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
