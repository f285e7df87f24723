#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Particle systems, and what attracts their particles.</summary>
    public sealed class ParticleEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void Play(ParticleSystem particles) { }
        public void Stop(ParticleSystem particles) { }
        public SceneObject ShowParticle(
            Transform origin, SceneObject template, Transform lookAt = null, bool doParent = true, bool resetScale = false) => default;
        public SceneObject ShowParticle(
            AUnitView origin, UnitViewPivotPoint originPivot, SceneObject template, Transform lookAt = null, bool doParent = true,
            bool resetScale = false) => default;
        public SceneObject ShowParticle(
            IBoardElementView origin, SceneObject template, IBoardElementView lookAt = null, bool doParent = true, bool resetScale = false) => default;
        public void CreateAttractedParticles(SceneObject template, Transform startTransform, GroupMessage spawnMessage) { }
        public void SetAttractedParticlesGoals(string visualElementName, List<Transform> goals) { }
        public void SetAttractedParticlesGoals(string visualElementName, List<GroupMessage> targets) { }
        public void SetAttractedParticlesGoals(string visualElementName, HashSet<UnitView> affectedUnits) { }
    }
}
