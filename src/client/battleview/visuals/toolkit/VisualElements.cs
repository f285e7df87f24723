/*
 * Looks up parts of a unit's model by name and switches, scales or animates them. Find serves the
 * methods that work with the part itself: it returns null if the unit or the part is missing, and
 * its callers then do nothing. GetComponent has its own lookup, because it also reports a missing
 * component. A wrong name therefore shows up as an error in the log and not as an exception.
 */
using Engine;
using KalnCore;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Finds and changes the named parts of a unit's model. Methods without a unit use the caster.</summary>
    public sealed class VisualElements(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public SceneObject? GetVisualElement(UnitView unit, string visualElementName) => Find(unit, visualElementName);
        public SceneObject? GetVisualElement(string visualElementName) => Find(Caster, visualElementName);
        public T? GetComponentFromVisualElement<T>(string visualElementName) where T : class => GetComponent<T>(Caster, visualElementName);

        public void ToggleVisualElement(AUnitView? unit, string visualElementName, bool active = true) => Find(unit!, visualElementName)?.SetActive(active);
        public void ToggleVisualElement(string visualElementName, bool active = true) => ToggleVisualElement(Caster, visualElementName, active);
        public void ScaleVisualElementOverTime(AUnitView unit, string visualElementName, Vector3 scale, float time) =>
            Find(unit, visualElementName)?.Transform.scaleTo(time, scale).OnBattleTime();

        public void PlayParticleSystemsInVisualElement(AUnitView unit, string visualElementName)
        {
            if (Find(unit, visualElementName) is not { } element) return;
            // The search below includes inactive objects, so the part and each particle object are
            // switched on before playing.
            element.SetActive(true);
            foreach (var particles in element.GetInChildren<ParticleSystem>(inactive: true))
            {
                particles.SceneObject.SetActive(true);
                particles.Play();
            }
        }

        public void StopParticleSystemsInVisualElement(AUnitView unit, string visualElementName)
        {
            // The empty list stands for a missing part, so the loop is skipped. The objects stay
            // active, unlike with ToggleVisualElement.
            foreach (var particles in Find(unit, visualElementName)?.GetInChildren<ParticleSystem>(inactive: true) ?? []) particles.Stop();
        }

        /// <summary>
        /// Unlike Find, this also logs an error when the unit is null.
        /// </summary>
        internal T? GetComponent<T>(AUnitView? unit, string visualElementName) where T : class
        {
            var element = unit?.GetVisualElement(visualElementName);
            if (element == null) KalnViewLogger.Log("Could not get visual element " + visualElementName, LogTopic.BattleVisuals, LogLevel.Error);
            else if (typeof(T) == typeof(Transform)) return element.Transform as T;
            else if (element.Get<T>() is { } component) return component;
            else KalnViewLogger.Log("Could not get behaviour from visual element " + element, LogTopic.BattleVisuals, LogLevel.Error);
            return null;
        }

        private static SceneObject? Find(AUnitView unit, string name)
        {
            // A unit that is gone is no error, since visuals can outlast it; a living unit without
            // the part is logged below.
            if (unit.IsNullOrDisposed()) return null;
            var element = unit.GetVisualElement(name);
            if (element == null) Log.Write(LogKind.Error, $"Could not find visual element: {name}!");
            return element;
        }
    }
}
