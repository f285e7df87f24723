/*
 * Shows a reward as a burst of pictures that fly to this widget's own position, with optional
 * sparks at the start. Build makes two particle layers and an attractor, and has to run before a
 * Show. The Show overloads for rewards and resource bar counters find picture, amount and colours,
 * then pass them to the one for sprites, which starts the particles. From there ParticleAttractor
 * moves them and reports arrivals, while ReturnLater sends the widget back to the pool after a
 * fixed time.
 */
using System.Collections;
using Art;
using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Lets pictures of a reward fly from where it was won to where it is counted: the place of the widget.</summary>
public sealed class AttractedParticles : PoolableWidget
{
    private const float PictureSize = 64, Spread = 420, FlightSeconds = 1.1f;

    private static readonly int _mainTex = Shader.Id("_MainTex");

    internal float ReturnToPoolAfterTime = 5;
    internal ParticleSystem Particles = null!, SecondaryParticles = null!;
    internal ParticleAttractor Attractor = null!;
    private Material _material = null!;

    /// <param name="maxAmount">The most pictures, however large the reward is.</param>
    /// <param name="onParticlesFinished">Each time some have arrived.</param>
    public void Show(Reward reward, int maxAmount, Vector3 startWorldPosition, Action<int> onParticlesFinished, Action? onLastParticleFinished = null)
    {
        // A resource whose type can't be found is not counted. It then gets the default look, like
        // the kinds missing from the next line: its picture is null, so the last Show ends at
        // once.
        var isCounted = reward.Type == RewardType.Stamina || reward.Type == RewardType.Resource && reward.TryGetResourceType(out _);
        var look = isCounted || reward.Type is RewardType.Upgrade or RewardType.Item or RewardType.XpBook or RewardType.DropTable ? RewardKinds.Of(reward).Look(reward, null) : default;
        var color = look.Color ?? Color.White;
        Particles.Color = (color, color);
        // Money and energy sparkle in the colour of their tile.
        var sparks = (reward.Type == RewardType.Stamina ? KalnVisuals.StaminaColor() : isCounted && reward.TryGetResourceType(out var type) ? KalnVisuals.ResourceTypeColor(type) : null) is { } own ? own : isCounted && look.Rarity is { } rarity ? Engine.Views.Theme.Color($"{rarity}".ToLowerInvariant()) : Color.White;
        Show(look.Picture, Math.Min(reward.Amount, maxAmount), startWorldPosition, onParticlesFinished, sparks, onLastParticleFinished);
    }

    /// <summary>What a counter of the resource bar counts.</summary>
    public void Show(ResourceBarContentType resourceBarContentType, int amount, int maxAmount, Vector3 startWorldPosition, Action<int> onParticlesFinished, Action? onLastParticleFinished = null)
    {
        // A counter without a resource type gives no reward. The call still goes on with a null
        // sprite, so that both callbacks run.
        var reward = resourceBarContentType == ResourceBarContentType.Stamina ? Reward.ForStamina("stamina", amount) : ResourceBarWidget.TypeOf(resourceBarContentType) is { } type ? Reward.ForResource(type, amount) : null;
        if (reward != null) Show(reward, maxAmount, startWorldPosition, onParticlesFinished, onLastParticleFinished);
        else Show(null, 0, startWorldPosition, onParticlesFinished, null, onLastParticleFinished);
    }

    /// <param name="secondaryParticlesColor">None shows no sparks.</param>
    public void Show(Sprite? sprite, int amount, Vector3 startWorldPosition, Action<int> onParticlesFinished, Color? secondaryParticlesColor, Action? onLastParticleFinished = null)
    {
        (Attractor.OnParticlesFinished, Attractor.OnLastParticleFinished) = (onParticlesFinished, onLastParticleFinished);
        if (sprite == null)
        {
            // Without a picture nothing will arrive, so the waiting caller hears of 0 arrivals
            // now, and ReturnToPool calls the handler for the last one.
            onParticlesFinished?.Invoke(0);
            ReturnToPool();
            return;
        }
        var (texture, area, size) = (sprite.Texture, sprite.Area, new Vector2(sprite.Texture.Width, sprite.Texture.Height));
        _material.Set(_mainTex, texture);
        // The window is the sprite's part of its texture in fractions: an area of 128 x 64 at
        // (256, 0) in a texture of 512 x 256 gives size (0.25, 0.25) and start (0.5, 0).
        _material.SetWindow(_mainTex, area.Size / size, area.Min / size);
        Particles.WidthFactor = area.Width / area.Height;
        Particles.Transform.Position = startWorldPosition;
        (Particles.Max, Particles.Burst) = (amount, amount);
        SecondaryParticles.SceneObject.SetActive(secondaryParticlesColor != null);
        if (secondaryParticlesColor is { } color) SecondaryParticles.Color = (color, color);
        SecondaryParticles.Transform.Position = startWorldPosition;
        Particles.SceneObject.SetActive(true);
        Particles.Play();
        SecondaryParticles.Play();
        Run(ReturnLater());
    }

    /// <summary>Whoever waits for the last one does not wait longer than it can be seen.</summary>
    public override void ReturnToPool()
    {
        Particles.Stop();
        var last = Attractor.OnLastParticleFinished;
        // Taken out before it is called, as in the attractor, so that it runs at most once for a
        // Show, whether the last particle or the timeout comes first.
        Attractor.OnLastParticleFinished = null;
        base.ReturnToPool();
        last?.Invoke();
    }

    protected override void Build()
    {
        // An own material, because Show writes the sprite's texture and window into it.
        _material = new(EffectPictures.Get(Spot.Glow, false).Shader);
        Particles = Layer("Pictures", _material, PictureSize);
        (Particles.Life, Particles.Speed, Particles.Shape) = ((FlightSeconds, FlightSeconds * 1.5f), (Spread * 0.3f, Spread), new() { Kind = "Sphere", Radius = 20 });
        SecondaryParticles = Layer("Sparks", EffectPictures.Get(Spot.Glow, true), PictureSize * 0.4f);
        (SecondaryParticles.Burst, SecondaryParticles.Life, SecondaryParticles.Speed) = (14, (0.3f, 0.6f), (Spread * 0.4f, Spread));
        Attractor = SceneObject.Add<ParticleAttractor>();
        (Attractor.Particles, Attractor.AnimateAfterSeconds, Attractor.TimeToTargetOffset, Attractor.ExtraSpeed) = (Particles, 0.3f, 0.05f, 3);
    }

    private ParticleSystem Layer(string name, Material material, float size)
    {
        SceneObject place = new(name, typeof(RectTransform));
        // Inactive during the setup, so that the components are first enabled when PlayOnEnable is
        // already false; only Show starts them.
        place.SetActive(false);
        place.Transform.SetParent(Transform, false);
        var particles = place.Add<ParticleSystem>();
        place.Add<QuadGraphic>();
        (particles.SharedMaterial, particles.PlayOnEnable, particles.Space) = (material, false, ParticleSpace.Local);
        (particles.Size, particles.Rate, particles.Duration) = ((size, size), default, 0.05f);
        place.SetActive(true);
        return particles;
    }

    private IEnumerator ReturnLater()
    {
        // The default of 5 seconds outlasts the longest flight of 1.65. With an amount of 0 the
        // attractor sees no change, and only this timeout calls the last handler.
        yield return new WaitSeconds(ReturnToPoolAfterTime);
        ReturnToPool();
    }
}
