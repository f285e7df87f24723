namespace Engine;

/// <summary>One clip in a player. Time runs on when the clip repeats or holds its end, so a normalised time above 1 means that the clip has ended.</summary>
public sealed class ClipState
{
    internal ClipState(Clip clip) => (Clip, Wrap) = (clip, clip.Wrap);

    public Clip Clip { get; }

    /// <summary>-1 plays backwards.</summary>
    public float Speed { get; set; } = 1;

    public float Time
    {
        get;
        set => (field, AtEnd, Fresh) = (value, false, true);
    }

    public float NormalizedTime
    {
        get => Clip.Length > 0 ? Time / Clip.Length : 1;
        set => Time = value * Clip.Length;
    }

    public float Weight { get; set; } = 1;

    /// <summary>Whether it plays.</summary>
    public bool Enabled { get; set; }
    public WrapMode Wrap { get; set; }

    /// <summary>Whether the clip has played to its end: the next start then begins at 0.</summary>
    internal bool AtEnd;

    /// <summary>Whether the time was set by hand: events at this very time are then still to come.</summary>
    internal bool Fresh = true;
}

/// <summary>Plays clips by name. A disabled player keeps its time.</summary>
[StepIn(Phase.Clips)]
public sealed class ClipPlayer : Behaviour
{
    [Setting] private List<Clip> _clips = [];
    private readonly List<ClipState> _states = [];
    private readonly List<(float At, string Method, object? Argument)> _passed = [];

    /// <summary>The clip that plays when no other is named.</summary>
    public Clip? Clip { get; set; }
    public bool PlayOnEnable { get; set; }

    public bool Playing
    {
        get
        {
            foreach (var state in _states)
                if (state.Enabled) return true;
            return false;
        }
    }

    public IReadOnlyList<ClipState> States
    {
        get
        {
            if (Clip != null && !_clips.Contains(Clip)) _clips.Add(Clip);
            for (var i = _states.Count; i < _clips.Count; i++) _states.Add(new(_clips[i]));
            return _states;
        }
    }

    public ClipState? this[string name]
    {
        get
        {
            foreach (var state in States)
                if (state.Clip.Name == name) return state;
            return null;
        }
    }

    public void Add(Clip clip)
    {
        if (!_clips.Contains(clip)) _clips.Add(clip);
    }

    /// <summary>Shows the clip's pose at once and stops all other clips. The clip goes on from its present time, or from the start when it had ended.</summary>
    public bool Play(string? name = null)
    {
        if ((name ?? Clip?.Name) is not { } wanted || this[wanted] is not { } state) return false;
        foreach (var other in _states)
            if (other != state) Rewind(other);
        if (state.AtEnd) state.Time = state.Speed < 0 ? state.Clip.Length : 0;
        (state.Enabled, state.Weight) = (true, 1);
        Pose(state);
        return true;
    }

    /// <summary>Rewinds all clips; the pose stays.</summary>
    public void Stop()
    {
        foreach (var state in _states) Rewind(state);
    }

    /// <summary>Shows the poses of all playing clips for their present times.</summary>
    public void Sample()
    {
        foreach (var state in States)
            if (state.Enabled) Pose(state);
    }

    internal override void EngineEnabled()
    {
        if (PlayOnEnable && !Playing) Play();
    }

    internal override void EngineStep()
    {
        for (var i = 0; i < _states.Count && Live; i++)
            if (_states[i].Enabled) Advance(_states[i]);
    }

    private void Advance(ClipState state)
    {
        var (clip, from, first) = (state.Clip, state.Time, state.Fresh);
        var to = from + Clock.Delta * state.Speed;
        var over = state.Wrap == WrapMode.Once && (state.Speed >= 0 ? to >= clip.Length : to <= 0);
        if (over) to = state.Speed >= 0 ? clip.Length : 0;
        state.Time = to;
        state.Fresh = from == to && first && !over;
        if (over) (state.AtEnd, state.Enabled) = (true, false);
        Pose(state);
        if (from == to && !over) return;

        _passed.Clear();
        clip.Passed(from, to, state.Wrap, first, _passed);
        for (var i = 0; i < _passed.Count && !Destroyed; i++) Calls.Send(SceneObject, _passed[i].Method, _passed[i].Argument);
    }

    private void Pose(ClipState state)
    {
        if (state.Clip.Pose is not { } pose) return;
        var time = state.Clip.Fold(state.Time, state.Wrap);
        if (state.Weight >= 1) pose(Transform, time);
        else if (state.Weight > 0) PoseBlend.Shared.Apply(Transform, state.Weight, pose, time);
    }

    private static void Rewind(ClipState state)
    {
        state.Enabled = false;
        state.Time = 0;
    }
}
