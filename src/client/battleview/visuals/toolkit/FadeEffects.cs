#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Lets units and effects appear and disappear.</summary>
    public sealed class FadeEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void FadeIn(AUnitView unit, float duration) { }
        public void FadeIn(SceneObject unitObject, float duration) { }
        public void FadeIn(SceneObject o) { }
        public void FadeOut(AUnitView unit, float duration) { }
        public void FadeOut(MeshAlphaAnimation effect, float duration, Action onComplete = null) { }
        public void FadeOutAndDestroy(SceneObject o) { }
        public IEnumerator FadeInWithSpeed(AUnitView unit, float speed, float seconds, Ease easyType = Ease.Linear) { yield break; }
    }
}
