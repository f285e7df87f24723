using System.Runtime.CompilerServices;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>
/// What makes blows felt, whatever shows them: the struck flash, neighbours take the light, heavy blows hold the battle for a moment, and the dead fall with weight.
/// </summary>
public sealed class BattleFeel : Behaviour
{
    private const int Steps = 16;

    /// <summary>Of the health that a unit began with.</summary>
    private const float HeavyBlow = 0.28f;

    /// <summary>In seconds of the battle. More often, and a quick series of blows would limp.</summary>
    private const float BetweenHolds = 0.6f, OfHeavyBlow = 0.07f, OfDeath = 0.11f;

    /// <summary>What comes all the time is no moment.</summary>
    private const float BetweenMoments = 4;

    /// <summary>An attack of many hits shows once what shaped them.</summary>
    private const float BetweenLooks = 2.5f, Swallowed = 0.3f, SizeOfStroke = 0.62f, SizeOfSpring = 1, SizeOfSign = 0.9f;

    private static readonly TagKey[] _modifiers = [TagKey.Additional_Hit_Source, TagKey.Modified_By_1, TagKey.Modified_By_2, TagKey.Modified_By_3, TagKey.Modified_By_4];

    private struct BodyLight
    {
        public KalnPooledUnitView Body;
        public Element? Element;
        public float Age, Seconds, Strength;
    }

    private static readonly ConditionalWeakTable<World, BattleFeel> _instances = [];
    private static readonly object _plain = Color.White;
    private static readonly object[] _white = [.. Enumerable.Range(0, Steps + 1).Select(step => (object)(step / (float)Steps))];

    /// <summary>A body in the light of an element, from none to full.</summary>
    private static readonly object[][] _lit =
        [.. Enum.GetValues<Element>().Select(element => Enumerable.Range(0, Steps + 1).Select(step => (object)Color.Lerp(Color.White, Bright(Palette.Of(element)), step / (float)Steps)).ToArray())];

    private readonly List<BodyLight> _lights = [];
    private readonly Dictionary<(EntityId, EffectType), float> _looksAt = [], _signsAt = [];
    private float _heldAt = -1, _momentAt = -1;

    /// <param name="share">Of the health that the unit began with.</param>
    internal static void Struck(AUnitView unit, float share)
    {
        if (share <= 0 || unit.PooledView is not { } body) return;
        var feel = GetInstance();
        feel.Shine(body, null, 0.09f + 0.07f * MathF.Min(1, share * 2), 0.6f + MathF.Min(0.4f, share));
        if (share >= HeavyBlow) feel.Hold(OfHeavyBlow);
    }

    /// <summary>
    /// Abilities that only change the numbers of a blow are seen when they do: with each hit one that makes it stronger, and one that makes it weaker. Whichever
    /// was seen longest ago comes first, so that each has its turn.
    /// </summary>
    internal static void ShowModifiers(IKalnGameViews views, AUnitView struck, AUnitView? attacker, StepMessage hit)
    {
        if (struck.IsNullOrDisposed()) return;
        var feel = GetInstance();
        feel.ShowModifier(views, struck, attacker, hit, isHelp: true);
        feel.ShowModifier(views, struck, attacker, hit, isHelp: false);
    }

    /// <summary>What will make somebody's attack stronger is seen as he raises his weapon, so that the blow lands with it and not before.</summary>
    internal static void ShowBonus(IKalnGameViews? views, AUnitView attacker, AUnitView? struck, StepMessage hit)
    {
        if (!struck!.IsNullOrDisposed()) GetInstance().ShowModifier(views, struck!, attacker, hit, isHelp: true, isAhead: true);
        // Whoever fires once more says why he can.
        if (attacker.Effects.Values.Any(effect => effect.Type == EffectType.RapidFire_BlockAbilities))
            AbilitySigns.Show(views, attacker, "gun", Element.Fire, SizeOfSign, nameof(TriggeredAbilityType.RapidFire));
    }

    /// <summary>A slow glow in place of a flash.</summary>
    internal static void Mended(AUnitView unit, Element element)
    {
        if (unit.PooledView is { } body) GetInstance().Shine(body, element, 0.5f, 0.75f);
    }

    /// <summary>A shield took it all: plates instead of a flash, and nothing stops.</summary>
    internal static void Held(AUnitView unit)
    {
        if (unit.PooledView is not { } body || !Camera.CanRender) return;
        GetInstance().Shine(body, Element.Plasma, 0.2f, 0.8f);
        EffectPool.Get(AbilityArt.Effect("ward", Element.Plasma, 0.8f, 0.45f), unit.Position);
    }

    /// <summary>The last blow is held longest; then the body falls.</summary>
    internal static void Fall(AUnitView unit)
    {
        if (unit.PooledView is not { } body || !Camera.CanRender) return;
        if (unit.Traits.Contains(UnitTrait.Steppable))
        {
            // Nobody has died: somebody stands there and has taken it.
            EffectPool.Get(AbilityArt.Effect("dust", Element.Steel, 0.7f), unit.Position);
            return;
        }
        // Whoever was swallowed lies nowhere.
        if (unit.ObjectTransform.LocalScale.X < Swallowed) return;
        var feel = GetInstance();
        feel.Shine(body, null, 0.22f, 1);
        feel.Hold(OfDeath);
        EffectPool.Get(AbilityArt.Effect("fall", unit.IsFriend ? Element.Plasma : Element.Blood), unit.Position);
    }

    /// <summary>Light in the colour of an element on all who stand around.</summary>
    /// <param name="reach">In the world: a tile is 3.5.</param>
    internal static void LightUp(IKalnGameViews? views, Vector3 at, Element element, float reach = 7, float seconds = 0.3f)
    {
        var feel = GetInstance();
        foreach (var unit in views!.GetAllUnitViews())
        {
            if (unit.IsNullOrDisposed() || unit.PooledView is not { } body) continue;
            var far = Vector3.Distance(unit.Position, at);
            if (far < reach) feel.Shine(body, element, seconds, 1 - far / reach);
        }
    }

    /// <summary>Whether the board may go dark and the camera lean in: asked by what is mighty, and granted now and then.</summary>
    internal static bool IsMoment()
    {
        var feel = GetInstance();
        if (feel._momentAt >= 0 && Clock.Now - feel._momentAt is >= 0 and < BetweenMoments) return false;
        feel._momentAt = Clock.Now;
        return true;
    }

    protected override void OnFrame()
    {
        for (var i = _lights.Count - 1; i >= 0; i--)
        {
            var light = _lights[i];
            var before = Level(light);
            light.Age += Clock.Flow;
            if (light.Age >= light.Seconds)
            {
                light.Body.EndShine();
                _lights.RemoveAt(i);
                continue;
            }
            _lights[i] = light;
            if (Level(light) != before) Apply(light);
        }
    }

    /// <param name="isAhead">The weapon is only raised: the sign tells what will make the blow strong, and the thing comes down with the blow.</param>
    private void ShowModifier(IKalnGameViews? views, AUnitView struck, AUnitView? attacker, StepMessage hit, bool isHelp, bool isAhead = false)
    {
        var (changed, seen) = (isHelp ? attacker : struck, isAhead ? _signsAt : _looksAt);
        if (changed == null || changed.IsNullOrDisposed()) return;
        var oldest = Clock.Now - BetweenLooks;
        (BlowLook Look, EffectType Effect)? next = null;
        foreach (var key in _modifiers)
        {
            if (!hit.Tags.TryGetValue(key, out var told) || told > 0 != isHelp || BlowLook.Of((EffectType)Math.Abs(told)) is not { } look) continue;
            if (SeenAt(seen, changed, (EffectType)Math.Abs(told)) is var at && at <= oldest) (oldest, next) = (at, (look, (EffectType)Math.Abs(told)));
        }
        // Armour is told by no effect.
        if (next == null && !isHelp && hit.Tags.GetValueOrDefault(TagKey.Attack_DidCrit) != 1 && BlowLook.OfArmour(changed) is { } armour && SeenAt(seen, changed, EffectType.None) <= oldest)
            next = (armour, EffectType.None);
        if (next == null && !isHelp && attacker != null && hit.Tags.GetValueOrDefault(TagKey.Attack_DidCrit) == 1 && BlowLook.OfRear(changed, attacker.MainTile) is { } rear
            && SeenAt(seen, changed, EffectType.WeakerRearArmourOwner) <= oldest)
            next = (rear, EffectType.WeakerRearArmourOwner);
        if (next is not { } shown) return;
        var (element, thing, _) = shown.Look;
        if (SeenAt(_signsAt, changed, shown.Effect) <= Clock.Now - BetweenLooks)
        {
            _signsAt[(changed.EntityId, shown.Effect)] = Clock.Now;
            var owner = shown.Look.FindOwner(views!, changed);
            AbilitySigns.Show(views, owner, thing, element, SizeOfSign, shown.Look.Ability);
            if (owner != changed) Link(owner, changed, element);
            // Some are themselves what they are called.
            var isBody = thing == "molten";
            Shine(changed.PooledView!, element, isBody ? 1.2f : 0.35f, isBody ? 1 : 0.6f);
        }
        if (isAhead) return;
        _looksAt[(changed.EntityId, shown.Effect)] = Clock.Now;
        // What strikes comes down on the victim.
        if (isHelp && PropArt.GestureOf(thing) is not Gesture.Lie and var gesture)
        {
            var stroke = EffectPool.Get(AbilityArt.Thing(thing, element, gesture == Gesture.Fly ? Gesture.Fall : gesture), struck.Position, BattleShape.ToPlayer);
            stroke.Transform.LocalScale = new(gesture == Gesture.Spring ? SizeOfSpring : SizeOfStroke);
            stroke.Get<PropMotion>()!.Strike();
        }
        EffectPool.Get(AbilityArt.Effect(isHelp ? "burst" : "ward", element, isHelp ? 0.8f : 0.7f, 0.45f), struck.Position);
    }

    private static float SeenAt(Dictionary<(EntityId, EffectType), float> seen, AUnitView unit, EffectType effect) =>
        // The clock of another battle may have been ahead.
        seen.GetValueOrDefault((unit.EntityId, effect), float.MinValue) is var at && at > Clock.Now ? float.MinValue : at;

    /// <summary>Light from whose ability it is to whoever has it from him.</summary>
    private static void Link(AUnitView from, AUnitView to, Element element)
    {
        var ray = EffectPool.Get(AbilityArt.Effect("beam", element, 0.7f), StyledVisualsExtensions.MiddleOf(from));
        if (ray.Transform.Find("End") is { } end) end.Position = StyledVisualsExtensions.MiddleOf(to);
    }

    private static BattleFeel GetInstance()
    {
        if (_instances.TryGetValue(World.Current, out var known) && known != null) return known;
        var feel = new SceneObject("BattleFeel").Add<BattleFeel>();
        _instances.AddOrUpdate(World.Current, feel);
        return feel;
    }

    /// <summary>A body has one light at a time, and a blow outshines what falls on it from beside.</summary>
    private void Shine(KalnPooledUnitView body, Element? element, float seconds, float strength)
    {
        for (var i = 0; i < _lights.Count; i++)
        {
            if (_lights[i].Body != body) continue;
            if (element != null && _lights[i].Element == null) return;
            _lights.RemoveAt(i);
            break;
        }
        BodyLight light = new() { Body = body, Element = element, Seconds = seconds, Strength = strength };
        _lights.Add(light);
        Apply(light);
    }

    private void Hold(float seconds)
    {
        if (_heldAt >= 0 && Clock.Now - _heldAt is >= 0 and < BetweenHolds) return;
        _heldAt = Clock.Now;
        Clock.Hold(seconds);
    }

    private static int Level(in BodyLight light) => (int)(Steps * Math.Clamp(light.Strength * MathF.Min(1, 2 * (1 - light.Age / light.Seconds)), 0, 1));

    private static void Apply(in BodyLight light) =>
        light.Body.Shine(light.Element == null ? _white[Level(light)] : _white[0], light.Element is { } element ? _lit[(int)element][Level(light)] : _plain);

    private static Color Bright(Color color) => new(0.55f + color.R * 1.5f, 0.55f + color.G * 1.5f, 0.55f + color.B * 1.5f);
}
