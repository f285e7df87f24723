using System.Runtime.CompilerServices;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>
/// Gives attacks weight, whatever effects show them: units flash when they are hit, their neighbours are lit, heavy hits stop the battle for a moment, and the dead fall to the ground.
/// </summary>
public sealed class BattleFeel : Behaviour
{
    private const int Steps = 16;

    /// <summary>The share of a unit's initial health from which a hit counts as heavy.</summary>
    private const float HeavyBlow = 0.15f;

    /// <summary>Seconds of the battle between two stops, and the length of the stops. With more of them a quick series of hits would stutter.</summary>
    private const float BetweenHolds = 0.6f, OfBlow = 0.05f, OfHeavyBlow = 0.1f, OfDeath = 0.2f;

    /// <summary>The seconds until a stop, in which the struck unit is thrown back: it is seen like that while the battle stands still.</summary>
    private const float BeforeHold = 0.04f;

    /// <summary>The seconds between two dramatic moments, which would lose their effect if they were frequent.</summary>
    private const float BetweenMoments = 4;

    /// <summary>The seconds until the same ability is shown again, so that an attack with many hits shows it once.</summary>
    private const float BetweenLooks = 2.5f, Swallowed = 0.3f, SizeOfSevereHit = 1.2f, SizeOfStroke = 0.85f, SizeOfSpring = 1, SizeOfSign = 0.9f;

    /// <summary>The seconds and the strength of a struck unit's flash. It lights the edges, so that the face is seen all the time. Of a quick series only the first hit flashes, or the unit would stay pale.</summary>
    private const float Flash = 0.1f, OfFlash = 0.4f, BetweenFlashes = 0.5f;

    /// <summary>The greatest strength of light from beside. In full light a crowd would have a single colour.</summary>
    private const float LightFromBeside = 0.5f;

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

    /// <summary>The colours of a body in the light of each element, from no light to full light.</summary>
    private static readonly object[][] _lit =
        [.. Enum.GetValues<Element>().Select(element => Enumerable.Range(0, Steps + 1).Select(step => (object)Color.Lerp(Color.White, Bright(Palette.Of(element)), step / (float)Steps)).ToArray())];

    private readonly List<BodyLight> _lights = [];
    private readonly Dictionary<(EntityId, EffectType), float> _looksAt = [], _signsAt = [];
    private float _heldAt = -1, _momentAt = -1, _hold;

    /// <param name="share">The lost share of the unit's initial health.</param>
    /// <param name="from">The attacker's place; null if nobody struck the unit.</param>
    /// <param name="isSevere">Whether the hit is critical or the last one.</param>
    /// <param name="isBlocked">Whether the unit has caught the hit with its shield, behind which it keeps its place.</param>
    internal static void Struck(AUnitView unit, float share, Vector3? from, bool isSevere, bool isBlocked)
    {
        if (share <= 0 || unit.PooledView is not { } body) return;
        var feel = GetInstance();
        feel.Shine(body, null, Flash, OfFlash);
        if (isBlocked && !unit.IsDowned())
        {
            Parry(unit, from);
            return;
        }
        if (from is { } place && unit.Position - place is var way && (way with { Y = 0 }).LengthSquared() > 0.01f)
        {
            // The fallen lie where they were thrown, and must not lie below their neighbours.
            body.Recoil.Throw(way, unit.IsDowned() ? 0.6f : isSevere ? 1.3f : 1);
            feel.Hold(isSevere || share >= HeavyBlow ? OfHeavyBlow : OfBlow);
        }
        if (share >= HeavyBlow) Break(unit);
    }

    /// <summary>Returns how large the effect of a weapon's hit is, so that critical hits and the last ones are told from the others.</summary>
    internal static float SizeOf(GroupMessage hit) =>
        hit.GetStepMessage(StepType.UnitDamaged) is { } step && (step.Tags.GetValueOrDefault(TagKey.Attack_DidCrit) == 1 || step.Tags.GetValueOrDefault(TagKey.UnitStats_RemainingHealth, 1) == 0) ? SizeOfSevereHit : 1;

    /// <summary>Lets pieces in the colours of a unit fly off it.</summary>
    private static void Break(AUnitView unit)
    {
        if (!Camera.CanRender) return;
        var people = UnitArt.Look(unit.UnitId).Faction;
        var color = people.Main;
        foreach (var pieces in EffectPool.Get(AbilityArt.Effect("rubble", Element.Steel), unit.Position).GetInChildren<ParticleSystem>())
        {
            pieces.Color = (color.Light(0.25f), color.Light(0.25f));
            color = people.Trim;
        }
    }

    /// <summary>
    /// Shows the abilities that have only changed the numbers of a hit: one that made it stronger, and one that made it weaker. The ability that was shown longest ago comes first, so that each has its turn.
    /// </summary>
    internal static void ShowModifiers(IKalnGameViews views, AUnitView struck, AUnitView? attacker, StepMessage hit)
    {
        if (struck.IsNullOrDisposed()) return;
        var feel = GetInstance();
        feel.ShowModifier(views, struck, attacker, hit, isHelp: true);
        feel.ShowModifier(views, struck, attacker, hit, isHelp: false);
    }

    /// <summary>Shows an ability that strengthens an attack while the attacker raises his weapon, so that its effect arrives together with the hit.</summary>
    internal static void ShowBonus(IKalnGameViews? views, AUnitView attacker, AUnitView? struck, StepMessage hit)
    {
        if (!struck!.IsNullOrDisposed()) GetInstance().ShowModifier(views, struck!, attacker, hit, isHelp: true, isAhead: true);
        // An attacker who fires once more shows the ability that lets him do so.
        if (attacker.Effects.Values.Any(effect => effect.Type == EffectType.RapidFire_BlockAbilities))
            AbilitySigns.Show(views, attacker, "gun", Element.Fire, SizeOfSign, nameof(TriggeredAbilityType.RapidFire));
    }

    /// <summary>Lights a healed unit with a slow glow instead of a flash.</summary>
    internal static void Mended(AUnitView unit, Element element)
    {
        if (unit.PooledView is { } body) GetInstance().Shine(body, element, 0.5f, 0.75f);
    }

    /// <summary>Shows a hit that the shield took completely: plates instead of a flash, and no stop of the battle.</summary>
    internal static void Held(AUnitView unit, Vector3? from)
    {
        if (unit.PooledView is not { } body || !Camera.CanRender) return;
        GetInstance().Shine(body, Element.Plasma, 0.2f, 0.8f);
        EffectPool.Get(AbilityArt.Effect("ward", Element.Plasma, 0.8f, 0.45f), unit.Position);
        Parry(unit, from);
    }

    /// <summary>Lets sparks fly where a shield has stopped an attack.</summary>
    private static void Parry(AUnitView unit, Vector3? from)
    {
        if (Camera.CanRender && from is { } place && (unit.Position - place) with { Y = 0 } is var way && way.LengthSquared() > 0.01f)
            EffectPool.Get(AbilityArt.Effect("parry", Element.Steel), unit.Position, Turn.Towards(way));
    }

    /// <summary>Shows a unit's death: the battle stops for longer than at a heavy hit, and the body falls.</summary>
    internal static void Fall(AUnitView unit)
    {
        if (unit.PooledView is not { } body || !Camera.CanRender) return;
        if (unit.Traits.Contains(UnitTrait.Steppable))
        {
            // A steppable unit, such as an item, has not died: another unit has stepped on it and taken it.
            EffectPool.Get(AbilityArt.Effect("dust", Element.Steel, 0.7f), unit.Position);
            return;
        }
        // A unit that was swallowed leaves no body.
        if (unit.ObjectTransform.LocalScale.X < Swallowed) return;
        var feel = GetInstance();
        feel.Shine(body, null, 0.22f, 0.35f);
        feel.Hold(OfDeath);
        EffectPool.Get(AbilityArt.Effect("fall", Element.Steel), unit.Position);
    }

    /// <summary>Covers a body that is about to vanish with dust and with sparks in the colour of its side. When they are gone, its hat or its weapon lies there.</summary>
    /// <param name="isCovered">Whether somebody else or a plant stands there by now, which would hide half of what is left.</param>
    internal static void Vanish(AUnitView unit, bool isCovered)
    {
        if (unit.PooledView == null || !Camera.CanRender || unit.Traits.Contains(UnitTrait.Steppable) || unit.ObjectTransform.LocalScale.X < Swallowed) return;
        // The unit lies beside the place where it stood.
        var at = unit.GetPivotPoint(UnitViewPivotPoint.Chest).Position with { Y = unit.Position.Y };
        var side = unit.IsFriend ? Palette.Own : Palette.Enemy;
        EffectPool.Get(AbilityArt.Effect("ashes", Element.Steel), at).Transform.Find("Sparks")!.Get<ParticleSystem>()!.Color = (side, side.Light(0.5f));
        if (!isCovered && AbilityArt.RelicOf(unit.UnitId) is { } relic) EffectPool.Get(relic, at, BattleShape.ToPlayer);
    }

    /// <summary>Lights all units around a place in the colour of an element.</summary>
    /// <param name="reach">The distance in world units. A tile measures 3.5.</param>
    internal static void LightUp(IKalnGameViews? views, Vector3 at, Element element, float reach = 7, float seconds = 0.3f)
    {
        var feel = GetInstance();
        foreach (var unit in views!.GetAllUnitViews())
        {
            if (unit.IsNullOrDisposed() || unit.PooledView is not { } body) continue;
            var far = Vector3.Distance(unit.Position, at);
            if (far < reach) feel.Shine(body, element, seconds, LightFromBeside * (1 - far / reach));
        }
    }

    /// <summary>Whether a powerful ability may darken the board and move the camera now. This is granted only from time to time.</summary>
    internal static bool IsMoment()
    {
        var feel = GetInstance();
        if (feel._momentAt >= 0 && Clock.Now - feel._momentAt is >= 0 and < BetweenMoments) return false;
        feel._momentAt = Clock.Now;
        return true;
    }

    protected override void OnFrame()
    {
        if (_hold > 0 && Clock.Now - _heldAt is < 0 or >= BeforeHold)
        {
            Clock.Hold(_hold);
            _hold = 0;
        }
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

    /// <param name="isAhead">Whether the attacker is only raising his weapon. Then just the sign is shown, and the ability's symbol comes down with the hit.</param>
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
        // No effect tells that armour has weakened a hit, so it is looked up here.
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
            // Some abilities change the whole body, which then glows longer.
            var isBody = thing == "molten";
            Shine(changed.PooledView!, element, isBody ? 1.2f : 0.35f, isBody ? 1 : 0.6f);
        }
        if (isAhead) return;
        _looksAt[(changed.EntityId, shown.Effect)] = Clock.Now;
        // The symbol of a weapon comes down on the victim.
        if (isHelp && PropArt.GestureOf(thing) is not Gesture.Lie and var gesture)
        {
            var stroke = EffectPool.Get(AbilityArt.Thing(thing, element, gesture == Gesture.Fly ? Gesture.Fall : gesture), struck.Position, BattleShape.ToPlayer);
            stroke.Transform.LocalScale = new(gesture == Gesture.Spring ? SizeOfSpring : SizeOfStroke);
            stroke.Get<PropMotion>()!.Strike();
        }
        EffectPool.Get(AbilityArt.Effect(isHelp ? "burst" : "ward", element, isHelp ? 0.8f : 0.7f, 0.45f), struck.Position);
    }

    private static float SeenAt(Dictionary<(EntityId, EffectType), float> seen, AUnitView unit, EffectType effect) =>
        // A time in the future comes from an earlier battle, whose clock was ahead.
        seen.GetValueOrDefault((unit.EntityId, effect), float.MinValue) is var at && at > Clock.Now ? float.MinValue : at;

    /// <summary>Draws a ray of light from the owner of an ability to the unit that he shares it with.</summary>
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

    /// <summary>A body has one light at a time, and the flash of a hit replaces light from beside.</summary>
    private void Shine(KalnPooledUnitView body, Element? element, float seconds, float strength)
    {
        if (element == null)
        {
            if (Clock.Now - body.FlashedAt is >= 0 and < BetweenFlashes) return;
            body.FlashedAt = Clock.Now;
        }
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
        if (_hold == 0)
        {
            if (_heldAt >= 0 && Clock.Now - _heldAt is >= 0 and < BetweenHolds) return;
            _heldAt = Clock.Now;
        }
        _hold = MathF.Max(_hold, seconds);
    }

    private static int Level(in BodyLight light) => (int)(Steps * Math.Clamp(light.Strength * MathF.Min(1, 2 * (1 - light.Age / light.Seconds)), 0, 1));

    private static void Apply(in BodyLight light) =>
        light.Body.Shine(light.Element == null ? _white[Level(light)] : _white[0], light.Element is { } element ? _lit[(int)element][Level(light)] : _plain);

    private static Color Bright(Color color) => new(0.6f + color.R, 0.6f + color.G, 0.6f + color.B);
}
