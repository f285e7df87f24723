using System.Runtime.CompilerServices;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>The result of a request to play an effect, for developers who look for missing effects.</summary>
/// <param name="Source">The name of the object that was asked.</param>
/// <param name="Found">The number of effects of that name.</param>
/// <param name="StillPlaying">The number of those that last and were still playing since the last request.</param>
public readonly record struct EffectTriggeredData(string Name, string Source, int Found, int StillPlaying);

/// <summary>Plays the effects of one object: it makes their parts, puts them in their places, and returns them to the pool.</summary>
public sealed class EffectsPlayer
{
    /// <summary>The layer of all effects, so that a camera can leave them out.</summary>
    internal const string Layer = "TransparentFX";
    private const float LeastAlpha = 1e-5f;

    /// <summary>One playing effect.</summary>
    public sealed class ActiveEffect(string name)
    {
        public string name { get; } = name;
        public List<SceneObject> components { get; } = [];
        internal List<uint> Sounds { get; } = [];

        /// <summary>The seconds that its parts had left when it was stopped, for parts that appear later; null while it plays.</summary>
        internal float? StoppedWith;
    }

    private sealed record Late(Effect.EffectComponent Part, Transform Place, NamedEffects.PlayEffectParameters Parameters, Color? Color, IReadOnlyDictionary<string, Transform> Locators, ActiveEffect Effect)
    {
        public float Left = Part.delay;
    }

    private readonly List<ActiveEffect> _active = [];
    private readonly List<Late> _late = [];

    // Effects are switched off for each world separately.
    private static readonly ConditionalWeakTable<World, StrongBox<bool>> _areOff = [];

    /// <summary>Whether effects are only heard and not seen.</summary>
    public static bool disableEffects
    {
        get => _areOff.TryGetValue(World.Current, out var areOff) && areOff.Value;
        set => _areOff.GetOrCreateValue(World.Current).Value = value;
    }

    /// <summary>Whether effects that end by themselves can be stopped by name as well.</summary>
    public bool everythingStoppable;

    /// <returns>The last effect that was played; null if none was.</returns>
    internal ActiveEffect? Play(
        List<Effect> effects, string name, NamedEffects.PlayEffectParameters parameters, Color? color, SceneObject owner, IReadOnlyDictionary<string, Transform> locators,
        ref EffectTriggeredData asked, out bool overrides)
    {
        ActiveEffect? result = null;
        overrides = false;
        foreach (var effect in effects)
        {
            if (effect.name != name) continue;
            var isPlaying = effect.looping && EffectIsPlaying(name);
            asked = asked with { Found = asked.Found + 1, StillPlaying = asked.StillPlaying + (isPlaying ? 1 : 0) };
            if (isPlaying) continue;
            overrides |= effect.overrides;
            result = Play(effect, parameters, color, owner, locators);
        }
        return result;
    }

    internal ActiveEffect Play(Effect effect, NamedEffects.PlayEffectParameters parameters, Color? color, SceneObject owner, IReadOnlyDictionary<string, Transform> locators)
    {
        ActiveEffect active = new(effect.name);
        var place = (parameters.parent ?? owner).Transform;
        foreach (var part in effect.components)
        {
            if (part.delay > 0) _late.Add(new(part, place, parameters, color, locators, active));
            else if (PlayEffectComponent(part, place, parameters, color, locators) is { } made) active.components.Add(made);
        }
        foreach (var sound in effect.soundComponents)
        {
            if (sound.soundEvent == null)
            {
                QMLogger.LogError($"Missing sound event on effect {effect.name} on gameobject {place.SceneObject.Name}");
                continue;
            }
            var playing = SoundBanks.Post(sound.soundEvent.wwiseEvent ?? "", place.SceneObject, null);
            if (playing != 0 && (sound.stopOnEffectStop || everythingStoppable)) active.Sounds.Add(playing);
        }
        if (effect.looping || everythingStoppable) _active.Add(active);
        return active;
    }

    /// <summary>Plays a sound without an effect, such as that of a button.</summary>
    /// <param name="createdSoundObjects">Gets the objects of the sounds that were started, but only if <paramref name="stop"/> is set. The next list gets the events of these sounds.</param>
    public static void PlaySoundEvent(
        SoundEvent? soundEvent, List<SceneObject>? createdSoundObjects = null, List<WwiseSoundManager.PlayingEvent>? playedMiddlewareEvents = null, Transform? transform = null, bool stop = false,
        bool followParent = false) =>
        SoundPlayer.Instance?.PlaySfx(soundEvent, stop ? createdSoundObjects : null, stop ? playedMiddlewareEvents : null, transform, followParent);

    public bool EffectIsPlaying(string name) => _active.Exists(effect => effect.name == name);

    /// <summary>Stops the oldest playing effect of that name.</summary>
    /// <param name="delay">The seconds in which its particles finish.</param>
    public void StopEffect(string name, float delay, int fadeoutMs)
    {
        if (_active.Find(effect => effect.name == name) is { } active) Stop(active, delay, fadeoutMs);
    }

    /// <summary>Stops all sounds together with their effects, so that they can begin again.</summary>
    internal void StopSounds(int fadeoutMs)
    {
        foreach (var effect in _active.FindAll(effect => effect.Sounds.Count > 0 || effect.components.Count == 0 && !_late.Exists(late => late.Effect == effect))) Stop(effect, 0, fadeoutMs);
    }

    internal void Update(float seconds)
    {
        for (var i = 0; i < _late.Count; i++)
        {
            var late = _late[i];
            if ((late.Left -= seconds) > 0) continue;
            _late.RemoveAt(i--);
            if (late.Place == null || PlayEffectComponent(late.Part, late.Place, late.Parameters, late.Color, late.Locators) is not { } made) continue;
            late.Effect.components.Add(made);
            // The effect was already stopped, so its late part is ended here.
            if (late.Effect.StoppedWith is { } left) End(made, left);
        }
    }

    private void Stop(ActiveEffect active, float delay, int fadeoutMs)
    {
        _active.Remove(active);
        active.StoppedWith = delay;
        foreach (var part in active.components) End(part, delay);
        foreach (var sound in active.Sounds) SoundBanks.Stop(sound, fadeoutMs);
    }

    private static void End(SceneObject part, float delay)
    {
        if (part == null) return;
        // Particles have to be stopped, too. If only their emission were switched off, it would stay so at the part's next use.
        foreach (var particles in part.GetInChildren<ParticleSystem>()) particles.Stop();
        EffectPool.Release(part, delay);
    }

    /// <summary>Puts a template into the layer of effects, and with it all copies.</summary>
    private static void PutInLayer(SceneObject template)
    {
        if (Layers.Index(Layer) is not (> 0 and var layer) || template.Layer == layer) return;
        foreach (var part in template.GetInChildren<Transform>(inactive: true)) part.SceneObject.Layer = layer;
    }

    private static SceneObject? PlayEffectComponent(
        Effect.EffectComponent part, Transform place, NamedEffects.PlayEffectParameters parameters, Color? color, IReadOnlyDictionary<string, Transform> locators)
    {
        if (part.effect == null)
        {
            QMLogger.LogError($"an effect component has a null effect, FIX! : {place.SceneObject.Name}");
            return null;
        }
        if (disableEffects) return null;
        PutInLayer(part.effect);
        var anchor = locators.GetValueOrDefault(part.locatorId) is { } known && known != null ? known : place;
        var made = parameters.forceUnpooled ? EngineObject.Clone(part.effect) : EffectPool.Get(part.effect);
        // Templates are switched off, and so are their copies.
        made.SetActive(true);
        if (part.scale <= 0) QMLogger.LogWarning($"an effect is played with scale <= 0 : {made.Name}");
        else if (part.scale != 1) made = Wrap(made, part.scale);

        var (home, turn) = (made.Transform.LocalPosition, made.Transform.LocalRotation);
        if (part.followLocator)
        {
            made.Transform.SetParent(anchor, false);
            (made.Transform.LocalPosition, made.Transform.LocalRotation) = (home + parameters.offset, turn);
        }
        else
        {
            made.Transform.Position = anchor.Position;
            made.Transform.LocalPosition += home + parameters.offset;
            made.Transform.Rotation = anchor.Rotation;
            made.Transform.LocalRotation *= turn;
        }
        if (parameters.worldPos is { } at)
        {
            if (parameters.locatorOverridesY && part.locatorId.Length > 0) parameters.worldPos = at = at with { Y = anchor.Position.Y };
            made.Transform.Position = at;
        }
        if (parameters.rotation is { } angles) made.Transform.Angles = angles;
        if (parameters.lookAt is { } goal) made.Transform.LookAt(goal);
        made.Transform.LocalScale *= parameters.scale;
        if (((part.inheritColor ? color : null) ?? (part.color == Color.Clear ? null : part.color)) is not { } tint) return made;
        RenderUtil.ColorEffect(made, tint);
        if (tint == Color.Clear) Log.Write(LogKind.Warning, $"an effect is played with COLOR overridden to CLEAR!: {made.Name}");
        else if (tint.A <= LeastAlpha) Log.Write(LogKind.Warning, $"an effect is played with COLOR FULLT TRANSPARENT: {made.Name}");
        return made;
    }

    /// <summary>Puts a part into an object with the scale, so that the part keeps its own size for its next use.</summary>
    private static SceneObject Wrap(SceneObject part, float scale)
    {
        SceneObject wrapper = new("ScaleContainer");
        wrapper.Transform.SetParent(part.Transform.Parent, false);
        wrapper.Transform.LocalScale = new(scale);
        part.Transform.SetParent(wrapper.Transform, false);
        wrapper.Add<KillWhenNoChildren>();
        return wrapper;
    }
}

/// <summary>Removes its object as soon as there is nothing below it.</summary>
public sealed class KillWhenNoChildren : Behaviour
{
    protected override void OnLateFrame()
    {
        if (Transform.ChildCount == 0) Destroy(SceneObject);
    }
}

/// <summary>Helpers for an object with all objects below or above it.</summary>
public static class RenderUtil
{
    private static readonly int _tint = Shader.Id("_TintColor");

    /// <summary>Returns the path of an object in the scene, for the log.</summary>
    public static string GetHierarchyString(Transform? it) => it == null ? "" : it.Parent == null ? it.SceneObject.Name : $"{GetHierarchyString(it.Parent)} > {it.SceneObject.Name}";

    /// <summary>Colours an effect. Its particles and sprites stay as transparent as they are.</summary>
    public static void ColorEffect(SceneObject effect, Color color)
    {
        foreach (var renderer in effect.GetInChildren<Renderer>(inactive: true))
        {
            switch (renderer)
            {
                case ParticleSystem particles: particles.Color = (color.WithAlpha(particles.Color.Min.A), color.WithAlpha(particles.Color.Max.A)); break;
                case TrailRenderer trail: trail.Color = new((0, color.WithAlpha(1)), (1, color.WithAlpha(1))); break;
                case SpriteRenderer sprite: sprite.Color = color.WithAlpha(sprite.Color.A); break;
                case MeshRenderer: renderer.Block[_tint] = color; break;
            }
        }
        if (effect.Get<NamedEffects>() is not { } nested) return;
        foreach (var entry in nested.effectPackages) if (entry.overrideColor != null) entry.overrideColor = color;
        foreach (var part in nested.effects.SelectMany(it => it.components)) if (part.inheritColor) part.color = color;
    }
}
