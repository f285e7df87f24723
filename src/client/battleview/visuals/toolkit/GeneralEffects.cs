#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Where effects stand, and sweeps.</summary>
    public sealed class GeneralEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void SetWorldPosition(SceneObject effect, Vector3 position) { }
        public void SetWorldRotation(SceneObject effect, Quaternion rotation) { }
        public IEnumerator SpawnWhenFacing(
            float swingTime, float maxArc, float minArc, bool leftToRight, List<IMessage> swingMessages, Action<IMessage> thingToSpawn,
            Dictionary<IMessage, float> facingValueSwing, bool waitAtLeastFrame = true) { yield break; }
    }
}
