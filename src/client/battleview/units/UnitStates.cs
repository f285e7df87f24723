using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Shows lasting states on a unit's body: the most important one that controls the unit, and the most important one around its body. All others have only icons.</summary>
internal sealed class UnitStates
{
    private const float OfGiants = 2;

    private readonly (State State, Element Element)?[] _wanted = new (State, Element)?[2];
    private readonly (State State, Element Element)?[] _shown = new (State, Element)?[2];
    private readonly StateSign?[] _signs = new StateSign?[2];

    /// <summary>The state that an effect shows; null for effects that players aren't told about.</summary>
    public static State? StateOf(EffectType effect) => Looks.Of(effect).State
        ?? (StaticBattleRules.Effect.IsUnitEffectShownAsGenericDebuff(effect) ? State.Weaker
            : StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(effect) || StaticBattleRules.Effect.HasUniqueIcon(effect) ? State.Stronger : null);

    /// <summary>The state that several effects or the ground cause together.</summary>
    public static State StateOf(ViewEffectType effect) => effect switch
    {
        ViewEffectType.GenericDebuff => State.Weaker, ViewEffectType.ObscuredByTerrain => State.Hidden, ViewEffectType.TileFire => State.Burning, ViewEffectType.Shield => State.Shielded,
        ViewEffectType.TileIce => State.Frozen, ViewEffectType.TileContaminated => State.Poisoned, ViewEffectType.Held or ViewEffectType.TileWeb => State.Bound, _ => State.Stronger,
    };

    /// <summary>Whether the effect is harmful.</summary>
    public static bool IsHarm(EffectType effect) => StaticBattleRules.Effect.IsUnitEffectShownAsGenericDebuff(effect)
        || !StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(effect) && (effect == EffectType.Taunted_CantUseAbility || StateOf(effect) is State.Stunned or State.Possessed or State.Taunted
            or State.Cursed or State.Bound or State.Burning or State.Frozen or State.Poisoned or State.Bleeding or State.Marked or State.Weaker);

    /// <summary>The colour of the effect's mark; null without one.</summary>
    public static Element? ElementOf(EffectType effect) => StateOf(effect) is { } state ? Looks.Of(effect).Element ?? StateArt.ElementOf(state) : null;

    /// <summary>Has to be called when the unit's effects have changed.</summary>
    public void Update(AUnitView unit)
    {
        if (!Camera.CanRender) return;
        FindWanted(unit);
        for (var i = 0; i < _wanted.Length; i++)
            if (_wanted[i] is { } wanted && IsToldBeside(unit, wanted.State)) _wanted[i] = null;
        for (var i = 0; i < _signs.Length; i++)
        {
            // A mark is destroyed together with the model to which it belongs.
            var isThere = _signs[i] is { } old && old != null;
            if (_wanted[i] == _shown[i] && (isThere || _wanted[i] == null)) continue;
            if (isThere) _signs[i]!.Leave();
            _shown[i] = _wanted[i];
            _signs[i] = null;
            if (_wanted[i] is not { } next || unit.PooledView is not { } body) continue;
            var made = StateArt.Get(next.State, next.Element, unit.IsMultiTile ? OfGiants : 1);
            made.Transform.SetParent(body.ContainerTransform, false);
            made.SetActive(true);
            var sign = _signs[i] = made.Get<StateSign>()!;
            // The mark has to stand beside the figure as seen by the player, even if the board is turned.
            BattleShape.Follow(sign, _ => sign.Transform.LocalRotation = BattleShape.ToPlayer);
        }
        unit.Hud.Value?.ShowStates(_signs);
    }

    /// <returns>The first state is the one that controls the unit.</returns>
    internal IReadOnlyList<(State State, Element Element)?> FindWanted(AUnitView unit)
    {
        (_wanted[0], _wanted[1]) = (null, null);
        if (!unit.IsDisposed && !unit.IsDead() && unit.State != UnitState.Dying)
        {
            foreach (var (_, effect) in unit.Effects)
            {
                // Permanent effects that the unit has from itself are not shown.
                if (StateOf(effect.Type) is { } state && (effect.RemainingTurns != null || state < State.Stronger && (effect.SourceUnit != unit || IsSuffered(effect.Type) || ComesAndGoes(effect.Type)))) Want(state, ElementOf(effect.Type)!.Value);
            }
            if (unit.Shield > 0) Want(State.Shielded);
            foreach (var view in unit.ViewEffects.Keys)
            {
                if (view == ViewEffectType.TileFire) Want(State.Burning);
                else if (view == ViewEffectType.TileIce) Want(State.Frozen);
                else if (view == ViewEffectType.TileContaminated) Want(State.Poisoned);
                else if (view == ViewEffectType.TileWeb) Want(State.Bound, Element.Steel);
            }
        }
        return _wanted;
    }

    /// <summary>The effect of a spell. Its mark on the body doesn't tell which spell it is.</summary>
    public static UnitEffectState? FindSpell(IVisualUnitData unit) => unit.Effects?.Values.FirstOrDefault(effect =>
        StateOf(effect.Type) is State.Possessed or State.Cursed && (effect.RemainingTurns != null || effect.SourceUnit != unit || IsSuffered(effect.Type)));

    /// <summary>Whether the effect always comes from another unit, even if its source is unknown.</summary>
    private static bool IsSuffered(EffectType effect) => effect is EffectType.Cursed or EffectType.Poisoned or EffectType.Bleeding or EffectType.Marked;

    /// <summary>Whether the unit gives itself the effect only for a time, such as rage.</summary>
    private static bool ComesAndGoes(EffectType effect) => StateOf(effect) == State.Raging || effect == EffectType.Kaln_Concealed;

    /// <summary>Whether the effect has a mark on the body but no icon, so that players need an explanation.</summary>
    public static bool IsHarmWithoutIcon(EffectType effect) => IsSuffered(effect) || effect is EffectType.HeavyRailRifle_PendingTarget or EffectType.SeekerMissileFrequencyLock_Target;

    /// <summary>Whether an icon beside the unit's bars tells the same. Only what decides about the unit's next turn is worth a second sign.</summary>
    private static bool IsToldBeside(AUnitView unit, State state) =>
        state is State.Bound or State.Stronger or State.Weaker && unit.EffectIcons.Exists(icon => StateOf(icon.IconEffectType) == state);

    private void Want(State state) => Want(state, StateArt.ElementOf(state));

    private void Want(State state, Element element)
    {
        ref var place = ref _wanted[StateArt.IsOfWill(state) ? 0 : 1];
        if (place is { } other && other.State <= state) return;
        place = (state, element);
    }
}
