using Engine;

namespace KalnClient;

/// <summary>An effect with a name: its visible parts and its sounds.</summary>
public sealed class Effect
{
    public string name = "";
    public bool autoPlayOnStart, autoPlayOnEnable;

    /// <summary>Whether the effect lasts until it is stopped. It can't be started again before.</summary>
    public bool looping;

    /// <summary>Whether the packages before this one are not searched for the name any more.</summary>
    public bool overrides;
    public List<EffectComponent> components = [];
    public List<EffectSoundComponent> soundComponents = [];

    /// <summary>A visible part of an effect.</summary>
    public sealed class EffectComponent
    {
        public SceneObject? effect;

        /// <summary>The name of the object at which the part appears. If it is empty or not found, the part appears at the object that plays the effect.</summary>
        public string locatorId = "";
        public bool followLocator;

        /// <summary>Clear for the part's own colours.</summary>
        public Color color = Color.Clear;

        /// <summary>Whether the part takes the colour of the object that plays it.</summary>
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

    /// <summary>Whether the package was made for one object, and has to be destroyed with it.</summary>
    public bool instantiated;
}

/// <summary>Plays the effects of an object by their names.</summary>
public sealed class NamedEffects : Behaviour
{
    public sealed class EffectPackageEntry
    {
        public EffectPackage? package;

        /// <summary>The colour for parts that inherit one.</summary>
        public Color? overrideColor;
    }

    /// <summary>The places and the look of an effect's parts. All of it is optional.</summary>
    public sealed record PlayEffectParameters
    {
        public Vector3? worldPos, lookAt;

        /// <summary>In degrees.</summary>
        public Vector3? rotation;
        public Vector3 offset, scale = Vector3.One;

        /// <summary>Whether a part with a locator keeps the locator's height although a place in the world is given. The parts after it have that height, too.</summary>
        public bool locatorOverridesY = true;
        public SceneObject? parent;
        public bool forceUnpooled;
        public Color? overrideColor;
    }

    private const int UsualFadeoutMs = 100;
    private const float SecondsToFinish = 2;

    public List<EffectPackageEntry> effectPackages = [];
    public List<Effect> effects = [];
    private readonly EffectsPlayer _player = new();
    private readonly Dictionary<string, Transform> _locators = [];
    private bool _didAutoPlay, _autoStopEffects;
    private int _stopFadeoutMs = UsualFadeoutMs;

    public void PlayEffect(string name) => PlayEffectWithParameters(name, new());
    public void PlayEffectWithOffset(string name, Vector3 offset) => PlayEffectWithParameters(name, new() { offset = offset });

    /// <param name="stretchDimensions">The factors for the axes: each axis above 0 becomes as long as the way times its factor.</param>
    public void PlayEffectStretched(string name, Vector3 worldPos1, Vector3 worldPos2, Vector3 stretchDimensions)
    {
        var way = Vector3.Distance(worldPos1, worldPos2);
        PlayEffectWithParameters(name, new()
        {
            worldPos = worldPos1, lookAt = worldPos2, scale = new(Stretch(stretchDimensions.X), Stretch(stretchDimensions.Y), Stretch(stretchDimensions.Z)),
        });

        float Stretch(float by) => by > 0 ? by * way : 1;
    }

    /// <summary>Plays all effects of that name: the object's own, then those of its packages from the last one on, until one overrides the others.</summary>
    /// <returns>The last effect of the package that was searched last; null if it played none.</returns>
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

    /// <summary>Plays an effect on all objects below one that have it.</summary>
    public static void PlayEffectInChildren(SceneObject? root, string name)
    {
        foreach (var effects in root?.GetInChildren<NamedEffects>() ?? []) effects.PlayEffect(name);
    }

    /// <summary>Lets an object's effects appear at places of another one, such as a model that was added later.</summary>
    public static void SetupLocators(SceneObject? effectRoot, SceneObject? locatorsRoot)
    {
        if (locatorsRoot != null) effectRoot?.Get<NamedEffects>()?.FindLocators(locatorsRoot.Transform);
    }

    /// <summary>Stops an effect, and gives its particles a moment to finish.</summary>
    public void StopEffect(string name) => StopEffectWithDelay(name, SecondsToFinish);
    public void StopEffectWithDelay(string name, float delay) => _player.StopEffect(name, delay, _stopFadeoutMs);
    public void KillEffect(string name) => StopEffectWithDelay(name, 0);

    /// <summary>Whether the object itself has such an effect; packages do not count.</summary>
    public bool HasEffect(string name) => GetEffect(name) != null;
    public Effect? GetEffect(string name) => effects.Find(effect => effect.name == name);

    /// <summary>From now on, each effect is stopped as soon as it has begun.</summary>
    public void SetAutoStop(int fadeoutMs) => (_autoStopEffects, _stopFadeoutMs, _player.everythingStoppable) = (true, fadeoutMs, true);

    /// <summary>Resets the object for its next use.</summary>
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

    /// <summary>Plays one of the object's own effects, even if it is playing already.</summary>
    public void PlayEffectAt(int index)
    {
        var effect = effects[index];
        _player.Play(effect, new(), null, SceneObject, _locators);
        EffectPool.Remember(new(effect.name, SceneObject.Name, 1, 0));
        if (_autoStopEffects) StopEffect(effect.name);
    }

    /// <summary>Finds the places of the effects' parts. Places that are already known stay.</summary>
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

    /// <summary>An object that is switched off makes no sounds.</summary>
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

/// <summary>Plays the effects that a model's clips ask for on the nearest object above that has effects. Effects that an ability shows in its own way are left out.</summary>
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
