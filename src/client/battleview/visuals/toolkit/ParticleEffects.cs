/*
 * Plays and stops particle systems, places pooled copies of effect templates on units and board
 * elements, and directs particles towards goals. The ShowParticle overloads lead to the one that
 * takes a Transform, where the copy is parented and turned. The goals belong to
 * ParticleAttractorOverLifetime components: one method creates such an effect itself, while the
 * others look it up by the name of a visual element, which therefore has to exist first.
 */
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Creates particle systems, and objects that attract particles.</summary>
    public sealed class ParticleEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        /// <summary>
        /// Seconds for which the goal object is requested, regardless of how long the effect runs.
        /// </summary>
        private const float GoalSeconds = 2;

        public void Play(ParticleSystem? particles)
        {
            // A system that is already playing isn't started again.
            if (particles is { Playing: false } && particles != null) particles.Play();
        }

        public void Stop(ParticleSystem? particles)
        {
            if (particles != null) particles.Stop();
        }

        /// <param name="lookAt">The target to which the particles turn. They stay upright.</param>
        public SceneObject? ShowParticle(Transform origin, SceneObject template, Transform? lookAt = null, bool doParent = true, bool resetScale = false)
        {
            if (template == null) return null;
            // The copy starts at the origin's world position. Without a parent it stays there and
            // doesn't follow the origin.
            var copy = EffectPool.Get(template, origin.Position);
            if (doParent)
            {
                copy.Transform.SetParent(origin, false);
                copy.Transform.LocalPosition = default;
                // The scale is relative to the parent, so the copy still grows with the origin.
                // Without a parent resetScale has no effect.
                if (resetScale) copy.Transform.LocalScale = Vector3.One;
            }
            // The rotation is set in world space after parenting, so the parent's own rotation
            // doesn't change the direction. Dropping the height difference keeps the copy upright.
            if (lookAt != null) copy.Transform.Rotation = Turn.Towards((lookAt.Position - copy.Transform.Position) with { Y = 0 });
            return copy;
        }

        public SceneObject? ShowParticle(
            AUnitView origin, UnitViewPivotPoint originPivot, SceneObject template, Transform? lookAt = null, bool doParent = true, bool resetScale = false) =>
            ShowParticle(origin.GetPivotPoint(originPivot), template, lookAt, doParent, resetScale);
        /// <summary>
        /// The origin must have a transform. If lookAt has none, the copy isn't turned.
        /// </summary>
        public SceneObject? ShowParticle(
            IBoardElementView origin, SceneObject template, IBoardElementView? lookAt = null, bool doParent = true, bool resetScale = false) =>
            ShowParticle(origin.Transform!, template, lookAt?.Transform, doParent, resetScale);

        /// <summary>Lets particles gather where a unit will arrive.</summary>
        public void CreateAttractedParticles(SceneObject template, Transform? startTransform, GroupMessage spawnMessage)
        {
            if (Utils.Board.Tiles.GetSpawnTile(spawnMessage) is not { } tile) return;
            // The goal lies one unit above the tile's position and must exist before it can be
            // given to the effect.
            var goal = Utils.Effects.Instantiate.CreateTemporarySceneObject("attraction_particle_target", tile.Transform.Position + Vector3.UnitY, GoalSeconds);
            Utils.Effects.Instantiate.InstantiateEffectWithComponent<ParticleAttractorOverLifetime>(template, startTransform)?.SetGoal(goal.Transform);
        }

        /// <summary>
        /// Does nothing if the element or its component isn't found.
        /// </summary>
        public void SetAttractedParticlesGoals(string visualElementName, List<Transform> goals) =>
            Utils.Effects.VisualElements.GetComponentFromVisualElement<ParticleAttractorOverLifetime>(visualElementName)?.SetGoals(goals);
        public void SetAttractedParticlesGoals(string visualElementName, List<GroupMessage> targets) =>
            SetAttractedParticlesGoals(visualElementName, Utils.Board.Units.GetUnitsFromDamageMessages(targets).ConvertAll(unit => GetChest(unit)!));
        /// <summary>
        /// A set has no guaranteed order, so callers can't rely on which goal comes first.
        /// </summary>
        public void SetAttractedParticlesGoals(string visualElementName, HashSet<UnitView> affectedUnits) =>
            SetAttractedParticlesGoals(visualElementName, [.. affectedUnits.Select(unit => GetChest(unit)!)]);

        private static Transform? GetChest(UnitView unit) => unit.GetPivotPoint(UnitViewPivotPoint.Chest);
    }
}
