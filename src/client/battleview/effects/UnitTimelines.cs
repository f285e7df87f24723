#nullable disable annotations
using Engine;

namespace KalnClient;

/// <summary>The timelines of a unit's model.</summary>
public sealed class UnitTimelines : Behaviour
{
    public enum Type
    {
        NormalAttack = 0,
        Ability1 = 1,
        Spawn = 2,
        Death = 3,
        Ability2 = 4,
        SummonStart = 5,
        Summoning = 6,
        SummonEnd = 7,
        Added = 8,
        Ability1_2 = 9,
        Ability1_3 = 10,
        Ability3 = 11,
        Generic1 = 12,
        Generic2 = 13,
        Generic3 = 14,
        Generic4 = 15,
    }

    public void Init(string unitId) { }
    public void PlayTimeline(Type type) { }
    public void StopTimeline(Type type) { }
    public bool IsPlaying(Type type) => false;
    public bool HasTimeline(Type type) => false;
    public void InjectStaticTimelineBindings(SceneObject gameCamera) { }
}

/// <summary>The named parts of a unit's model, and how it fades.</summary>
public sealed class UnitVisualElements : Behaviour
{
    public MeshAlphaAnimation FadeEffect;
    public List<IdToSceneObject> SubObjects = [];
}

/// <summary>Lets the effects of a model's clips appear elsewhere.</summary>
public sealed class EffectsToParentRedirector : Behaviour;
