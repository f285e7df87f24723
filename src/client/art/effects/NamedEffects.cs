using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>What one name stands for: parts that are seen, and sounds.</summary>
public sealed class Effect
{
    public string name = "";
    public bool autoPlayOnStart, autoPlayOnEnable;

    /// <summary>Lasts until it is stopped, and does not begin again before.</summary>
    public bool looping;

    /// <summary>Packages before the one that has it are not asked any more.</summary>
    public bool overrides;
    public List<EffectComponent> components = [];
    public List<EffectSoundComponent> soundComponents = [];

    /// <summary>A part that is seen.</summary>
    public sealed class EffectComponent
    {
        public SceneObject? effect;

        /// <summary>The name of the object where it appears; the player's own object when it is empty or not found.</summary>
        public string locatorId = "";
        public bool followLocator;

        /// <summary>Clear leaves the part its own colours.</summary>
        public Color color = Color.Clear;

        /// <summary>Takes the colour of whoever plays it.</summary>
        public bool inheritColor;
        public float delay, scale = 1;
    }

    public sealed class EffectSoundComponent
    {
        public SoundEvent? soundEvent;
        public bool stopOnEffectStop, followParent;
    }
}

/// <summary>Effects that several objects share.</summary>
public sealed class EffectPackage : Asset
{
    public List<Effect> effects = [];

    /// <summary>Made for one object, and goes with it.</summary>
    public bool instantiated;
}

/// <summary>Lets an object be asked for its effects by their names.</summary>
public sealed class NamedEffects : Behaviour
{
    public sealed class EffectPackageEntry
    {
        public EffectPackage? package;

        /// <summary>For the parts that inherit one.</summary>
        public Color? overrideColor;
    }

    /// <summary>Where and how the parts of an effect appear. None of it is needed.</summary>
    public sealed record PlayEffectParameters
    {
        public Vector3? worldPos, lookAt;

        /// <summary>Degrees.</summary>
        public Vector3? rotation;
        public Vector3 offset, scale = Vector3.One;

        /// <summary>With a place in the world, a part that has a locator keeps the locator's height, and so do those after it.</summary>
        public bool locatorOverridesY = true;
        public SceneObject? parent;
        public bool forceUnpooled;
        public Color? overrideColor;
    }

    private const int UsualFadeoutMs = 100;
    private const float SecondsToFinish = 2;

    [FromView] public List<EffectPackageEntry> effectPackages = [];
    [FromView] public List<Effect> effects = [];
    private readonly EffectsPlayer _player = new();
    private readonly Dictionary<string, Transform> _locators = [];
    private bool _didAutoPlay, _autoStopEffects;
    private int _stopFadeoutMs = UsualFadeoutMs;

    public void PlayEffect(string name) => PlayEffectWithParameters(name, new());
    public void PlayEffectWithOffset(string name, Vector3 offset) => PlayEffectWithParameters(name, new() { offset = offset });

    /// <param name="stretchDimensions">Each axis above 0 becomes as long as the way, times this.</param>
    public void PlayEffectStretched(string name, Vector3 worldPos1, Vector3 worldPos2, Vector3 stretchDimensions)
    {
        var way = Vector3.Distance(worldPos1, worldPos2);
        PlayEffectWithParameters(name, new()
        {
            worldPos = worldPos1, lookAt = worldPos2, scale = new(Stretch(stretchDimensions.X), Stretch(stretchDimensions.Y), Stretch(stretchDimensions.Z)),
        });

        float Stretch(float by) => by > 0 ? by * way : 1;
    }

    /// <summary>All effects of that name play: the object's own, then those of its packages from the last one on, until one overrides the others.</summary>
    /// <returns>The last one of those asked last.</returns>
    public EffectsPlayer.ActiveEffect? PlayEffectWithParameters(string name, PlayEffectParameters parameters)
    {
        EffectTriggeredData asked = new(name, SceneObject.Name, 0, 0);
        var result = _player.Play(effects, name, parameters, parameters.overrideColor, SceneObject, _locators, ref asked, out var overrides);
        for (var i = effectPackages.Count - 1; i >= 0 && !overrides; i--)
        {
            if (effectPackages[i].package is { } package && package != null)
                result = _player.Play(package.effects, name, parameters, effectPackages[i].overrideColor, SceneObject, _locators, ref asked, out overrides);
        }
        EffectPool.Remember(asked);
        if (_autoStopEffects) StopEffect(name);
        return result;
    }

    /// <summary>On all below an object that know the effect.</summary>
    public static void PlayEffectInChildren(SceneObject? root, string name)
    {
        foreach (var effects in root?.GetInChildren<NamedEffects>() ?? []) effects.PlayEffect(name);
    }

    /// <summary>Lets an object's effects appear at places of another one, such as a model that came later.</summary>
    public static void SetupLocators(SceneObject? effectRoot, SceneObject? locatorsRoot)
    {
        if (locatorsRoot != null) effectRoot?.Get<NamedEffects>()?.FindLocators(locatorsRoot.Transform);
    }

    /// <summary>What is seen has a moment to finish.</summary>
    public void StopEffect(string name) => StopEffectWithDelay(name, SecondsToFinish);
    public void StopEffectWithDelay(string name, float delay) => _player.StopEffect(name, delay, _stopFadeoutMs);
    public void KillEffect(string name) => StopEffectWithDelay(name, 0);

    /// <summary>Of the object's own.</summary>
    public bool HasEffect(string name) => GetEffect(name) != null;
    public Effect? GetEffect(string name) => effects.Find(effect => effect.name == name);

    /// <summary>From now on each effect ends as soon as it has begun.</summary>
    public void SetAutoStop(int fadeoutMs) => (_autoStopEffects, _stopFadeoutMs, _player.everythingStoppable) = (true, fadeoutMs, true);

    /// <summary>As it was made, for the next one who uses the object.</summary>
    public void Reset()
    {
        (_stopFadeoutMs, _didAutoPlay, _autoStopEffects) = (UsualFadeoutMs, false, false);
        _locators.Clear();
        FindLocators(Transform);
    }

    public void AutoPlay()
    {
        PlayAll(static effect => effect.autoPlayOnStart);
        _didAutoPlay = true;
    }

    /// <summary>One of its own, also while it plays already.</summary>
    public void PlayEffectAt(int index)
    {
        var effect = effects[index];
        _player.Play(effect, new(), null, SceneObject, _locators);
        EffectPool.Remember(new(effect.name, SceneObject.Name, 1, 0));
        if (_autoStopEffects) StopEffect(effect.name);
    }

    /// <summary>Places that are known already stay.</summary>
    public void FindLocators(Transform root)
    {
        foreach (var effect in effects.Concat(effectPackages.SelectMany(entry => entry.package?.effects ?? [])))
        {
            foreach (var id in effect.components.Select(part => part.locatorId))
            {
                if (id.Length == 0 || _locators.ContainsKey(id)) continue;
                if ((Find(root, id) ?? (root.Parent is { } above ? Find(above, id) : null)) is { } place) _locators[id] = place;
            }
        }

        static Transform? Find(Transform root, string name) => root.GetInChildren<Transform>().FirstOrDefault(it => it.SceneObject.Name == name);
    }

    protected override void OnCreated() => FindLocators(Transform);

    protected override void OnEnabled() => PlayAll(static effect => effect.autoPlayOnEnable);

    protected override void OnStarted()
    {
        if (!_didAutoPlay) AutoPlay();
    }

    protected override void OnFrame() => _player.Update(Clock.Delta);

    /// <summary>What is not there is not heard.</summary>
    protected override void OnDisabled()
    {
        if (!Globals.ApplicationQuit) _player.StopSounds(_stopFadeoutMs);
    }

    protected override void OnDestroyed()
    {
        if (Globals.ApplicationQuit) return;
        _player.StopSounds(_stopFadeoutMs);
        foreach (var entry in effectPackages) if (entry.package is { instantiated: true } package) Destroy(package);
    }

    private void PlayAll(Predicate<Effect> isMeant)
    {
        for (var i = 0; i < effects.Count; i++) if (isMeant(effects[i])) PlayEffectAt(i);
    }
}

/// <summary>Lets the effects of a model's clips appear on the nearest object above that has them, but for those that an ability shows in its own way.</summary>
public sealed class EffectsToParentRedirector : Behaviour
{
    private readonly HashSet<string> _preventedNames = [];

    /// <summary>Called by clips.</summary>
    public void PlayEffect(string name)
    {
        if (!_preventedNames.Contains(name)) GetInParents<NamedEffects>(inactive: true)?.PlayEffect(name);
    }

    public void Prevent(string name) => _preventedNames.Add(name);
    public bool IsPrevented(string name) => _preventedNames.Contains(name);
}
