using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>Plays the timelines of a unit's model.</summary>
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

    public sealed class TypeToTimeline
    {
        [Setting] public Type Type;

        /// <summary>The timelines, each on a child object of the model.</summary>
        [Setting] public TimelinePlayer Timeline = null!;
    }

    private const string CameraTrack = "GAME_CAMERA";

    /// <summary>The only track that may control particles.</summary>
    internal const string ParticleTrack = "OVERRIDE_CONTROL";

    /// <summary>The timeline players by type.</summary>
    public TypeToTimeline[] Timelines = [];
    private readonly OrderedDictionary<Type, TimelinePlayer> _timelines = [];

    public void Init(string unitId)
    {
        _timelines.Clear();
        foreach (var entry in Timelines) _timelines.Add(entry.Type, entry.Timeline);
        foreach (var (type, player) in _timelines)
        {
            if (!IsWhole(player))
            {
                KalnViewLogger.Log(
                    "UnitTimelines.Init: has null playable director", LogTopic.BattleVisuals, LogLevel.Error, StackDict.New("unitId", unitId, "type", type.ToString()));
                continue;
            }
            RemoveUnitAnimationBindings(player);
            DisableParticleControl(player);
            player.SceneObject.SetActive(false);
        }
    }

    public void PlayTimeline(Type type)
    {
        if (Find(type) is not { } player) return;
        player.FreeBindings();
        player.SceneObject.SetActive(true);
        player.Time = 0;
        player.Play();
    }

    public void StopTimeline(Type type)
    {
        if (Find(type) is not { } player) return;
        player.Stop();
        player.SceneObject.SetActive(false);
    }

    public bool IsPlaying(Type type) => Find(type)?.Playing == true;
    public bool HasTimeline(Type type) => Find(type) != null;

    /// <summary>Prepares a timeline in advance, so that its first frame comes without a delay.</summary>
    public void PrewarmTimeline(Type type) => Find(type)?.Rebuild();

    /// <summary>Binds an object to all tracks with that name.</summary>
    public void SetTimelineBinding(Type type, string bindingName, object? target) => Find(type)?.SetBinding(bindingName, target);

    public void InjectStaticTimelineBindings(SceneObject gameCamera)
    {
        foreach (var type in _timelines.Keys) SetTimelineBinding(type, CameraTrack, gameCamera);
    }

    /// <summary>Removes the timeline's hold on the model, which the unit's own animator moves.</summary>
    public void RemoveUnitAnimationBindings(TimelinePlayer director)
    {
        foreach (var track in director.Timeline?.Tracks ?? [])
        {
            if (track is ClipTrack && director.GetBinding(track) is { } bound && (bound as SceneObject ?? (bound as Component)?.SceneObject) == SceneObject)
                director.SetBinding(track, null);
        }
    }

    /// <summary>Lets particles run on their own, except those of the track that is meant to control them.</summary>
    public static void DisableParticleControl(TimelinePlayer director)
    {
        foreach (var track in director.Timeline?.Tracks ?? [])
        {
            if (track is not ControlTrack control || track.Name == ParticleTrack) continue;
            foreach (var clip in control.Clips) clip.DrivesParticles = false;
        }
    }

    /// <summary>Returns the player of a timeline; null also for timelines that <see cref="Init"/> has found broken.</summary>
    private TimelinePlayer? Find(Type type) => _timelines.TryGetValue(type, out var player) && IsWhole(player) ? player : null;
    private static bool IsWhole(TimelinePlayer player) => player != null && player.Timeline != null;
}

/// <summary>Plays a timeline in step with a state of the unit's animator.</summary>
public sealed class SyncUnitTimelineToAnimator : Behaviour
{
    public Animator UnitAnimator = null!;
    public TimelinePlayer Timeline = null!;

    /// <summary>Whether the animator is in the state that the timeline follows.</summary>
    public string State = "Idle";
    public bool StopTimelineOnExit = true;
    private bool _isIn;

    protected override void OnLateFrame()
    {
        if (UnitAnimator == null || Timeline == null) return;
        var now = UnitAnimator.Current;
        var isIn = now.Hash == Animator.Hash(State);
        if (isIn == _isIn) return;
        _isIn = isIn;
        if (isIn)
        {
            Timeline.Stop();
            Timeline.Time = now.NormalizedTime * now.Length;
            Timeline.Play();
        }
        else if (StopTimelineOnExit) Timeline.Stop();
    }
}

/// <summary>The named parts of a unit's model, and how it fades.</summary>
public sealed class UnitVisualElements : Behaviour
{
    public MeshAlphaAnimation FadeEffect = null!;
    public List<IdToSceneObject> SubObjects = [];
}
