using Engine;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Lets units and effects appear and disappear.</summary>
    public sealed class FadeEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void FadeIn(AUnitView unit, float duration) => FadeIn(unit?.GetFadeEffect(), duration);
        public void FadeIn(SceneObject unitObject, float duration) => FadeIn(unitObject.GetInChildren<MeshAlphaAnimation>(inactive: true).FirstOrDefault(), duration);
        public void FadeIn(SceneObject? o) => o?.Get<AFadeObject>()?.FadeIn();

        /// <summary>Fades the unit out. It stays active, because it can still move while it is invisible.</summary>
        public void FadeOut(AUnitView unit, float duration)
        {
            if (unit?.GetFadeEffect() is not { } effect) return;
            effect.SceneObject.SetActive(true);
            effect.FadeOut(duration);
        }

        /// <summary>Fades the object out and then switches it off.</summary>
        public void FadeOut(MeshAlphaAnimation? effect, float duration, Action? onComplete = null)
        {
            if (effect == null) return;
            effect.FadeOut(duration, () =>
            {
                if (effect != null) effect.SceneObject.SetActive(false);
                onComplete?.Invoke();
            });
        }

        /// <summary>Fades the object out and destroys it. An object that can't fade is destroyed at once.</summary>
        public void FadeOutAndDestroy(SceneObject? o)
        {
            if (o == null) return;
            if (o.Get<AFadeObject>() is not { } fade)
            {
                EngineObject.Destroy(o);
                return;
            }
            fade.Reset();
            fade.FadeOut(() => EngineObject.Destroy(o));
        }

        /// <summary>Changes the speed of the unit's clips from the given one to the usual one.</summary>
        public void FadeInWithSpeed(AUnitView unit, float speed, float seconds, Ease easyType = Ease.Linear)
        {
            Shared.Context.AnimationSpeedTween?.Destroy();
            var animator = unit.Animator;
            animator!.Speed = speed;
            Shared.Context.AnimationSpeedTween = Tween.To(animator, () => animator.Speed, value => animator.Speed = value, 1f, seconds, easyType)
                .OnDone(() => Shared.Context.AnimationSpeedTween = null).OnBattleTime();
        }

        private static void FadeIn(MeshAlphaAnimation? effect, float duration)
        {
            if (effect == null) return;
            effect.SceneObject.SetActive(true);
            effect.FadeIn(duration);
        }
    }
}
