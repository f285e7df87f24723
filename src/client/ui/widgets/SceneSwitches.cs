using Engine;

namespace KalnClient;

/// <summary>Objects that are switched together, and what else happens when they come.</summary>
public sealed class ActivatableGameObjectsAndActions
{
    [Setting] public Action? EventsToActivate;
    [Setting] public SceneObject[]? ObjectsToActive;

    public void Activate()
    {
        EventsToActivate?.Invoke();
        foreach (var it in ObjectsToActive ?? []) it.SetActive(true);
    }

    public void Deactivate()
    {
        foreach (var it in ObjectsToActive ?? []) it.SetActive(false);
    }
}

/// <summary>Switches components on as soon as its object is there.</summary>
public sealed class EnableComponent : Behaviour
{
    public Behaviour[]? ToEnableOnAwake;

    protected override void OnCreated()
    {
        foreach (var it in ToEnableOnAwake ?? []) it.Enabled = true;
    }
}

/// <summary>Switches components off as soon as its object is there.</summary>
public sealed class DisableComponent : Behaviour
{
    public Behaviour[]? ToDisableOnAwake;

    protected override void OnCreated()
    {
        foreach (var it in ToDisableOnAwake ?? []) it.Enabled = false;
    }
}

/// <summary>Shows the bound particles while a clip lasts. Where the timeline stands still to be looked at, they are the same each time.</summary>
public sealed class ParticleSystemControlTrack : Track
{
    public List<ParticleSystemControlAsset> Clips { get; } = [];

    public override void Evaluate(TimelinePlayer player, object? binding, double time)
    {
        if (((binding as SceneObject)?.Get<ParticleSystem>() ?? binding as ParticleSystem) is not { } particles || particles == null) return;
        var clip = Clips.Find(it => time >= it.StartTime && time < it.EndTime);
        particles.SceneObject.SetActive(clip != null);
        if (player.Playing) return;
        foreach (var it in particles.GetInChildren<ParticleSystem>(inactive: true)) (it.AutoSeed, it.Seed) = (clip == null, clip?.RandomSeed ?? it.Seed);
        if (time > clip?.StartTime) particles.Simulate((float)(time - clip.StartTime), children: true, restart: true);
    }
}

/// <summary>A clip of particles, from one second of the timeline to another.</summary>
/// <param name="RandomSeed">Decides how they look on a timeline that stands still.</param>
public sealed record ParticleSystemControlAsset(double StartTime, double EndTime, uint RandomSeed = 0);
