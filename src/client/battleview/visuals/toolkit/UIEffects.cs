/*
 * Places copies of prefabs on the canvas of the interface and passes the flyout for a miss on to
 * the unit.
 */
using Art;
using Engine;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Shows effects over the whole screen.</summary>
    public sealed class UIEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        private const string Canvas = "Canvas";

        /// <summary>The sorting order, which lies below the interface.</summary>
        private const int Order = -1;

        /// <summary>
        /// An existing canvas is reused as it is; the sorting order applies just to a layer made
        /// here.
        /// </summary>
        public SceneObject ShowInUi(SceneObject template) => EngineObject.Clone(template, (SceneObject.Find(Canvas) ?? Pieces.Layer(Canvas, Order)).Transform);

        public void ShowFlashVignette(AUnitView unitToFollow, Element element = Element.Energy)
        {
            // The unit and the prefab are checked before the cloning, so nothing appears on the
            // screen if either is missing.
            if (unitToFollow.IsNullOrDisposed() || Views.FlashVignettePrefab is not { } template || ShowInUi(template).Get<RurevaVoDazazer_FlashVignette>() is not { } flash) return;
            flash.Tint(Palette.Of(element));
            flash.Follow3DIn2D.Init(unitToFollow.Transform, Views.GameCamera.MainCamera);
        }

        public void ShowMissedFlyout(AUnitView unit) => unit.ShowMissedFlyout();
    }
}
