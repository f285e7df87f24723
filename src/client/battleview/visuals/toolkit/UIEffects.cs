#nullable disable annotations // units, tiles and messages may be missing
using Engine;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Effects over the screen.</summary>
    public sealed class UIEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public SceneObject ShowInUi(SceneObject template) => EngineObject.Clone(template, SceneObject.Find("Canvas")?.Transform);

        public void ShowFlashVignette(AUnitView unitToFollow)
        {
            if (Views.FlashVignettePrefab is { } template)
                ShowInUi(template).Get<RurevaVoDazazer_FlashVignette>()?.Follow3DIn2D.Init(unitToFollow.Transform, Views.GameCamera.MainCamera);
        }

        public void ShowMissedFlyout(AUnitView unit) => unit.ShowMissedFlyout();
    }
}
