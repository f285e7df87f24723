#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>The named parts of a unit's model.</summary>
    public sealed class VisualElements(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public SceneObject GetVisualElement(UnitView unit, string visualElementName) => default;
        public SceneObject GetVisualElement(string visualElementName) => default;
        public T GetComponentFromVisualElement<T>(string visualElementName) where T : class => default;
        public void ToggleVisualElement(AUnitView unit, string visualElementName, bool active = true) { }
        public void ToggleVisualElement(string visualElementName, bool active = true) { }
        public void ScaleVisualElementOverTime(AUnitView unit, string visualElementName, Vector3 scale, float time) { }
        public void PlayParticleSystemsInVisualElement(AUnitView unit, string visualElementName) { }
        public void StopParticleSystemsInVisualElement(AUnitView unit, string visualElementName) { }
    }
}
