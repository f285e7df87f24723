using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Shows what lasts on a unit: the most urgent thing that concerns its will, and the most urgent one around its body. All else is told by the icons.</summary>
internal sealed class UnitStates
{
    private const float OfGiants = 2;

    private readonly (State State, Element Element)?[] _wanted = new (State, Element)?[2];
    private readonly (State State, Element Element)?[] _shown = new (State, Element)?[2];
    private readonly StateSign?[] _signs = new StateSign?[2];

    /// <summary>What an effect looks like; nothing for what a player is not told about.</summary>
    public static State? StateOf(EffectType effect) => Looks.Of(effect).State
        ?? (StaticBattleRules.Effect.IsUnitEffectShownAsGenericDebuff(effect) ? State.Weaker
            : StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(effect) || StaticBattleRules.Effect.HasUniqueIcon(effect) ? State.Stronger : null);

    /// <summary>Whether nobody would want to have it.</summary>
    public static bool IsHarm(EffectType effect) => StaticBattleRules.Effect.IsUnitEffectShownAsGenericDebuff(effect)
        || !StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(effect) && (effect == EffectType.Taunted_CantUseAbility || StateOf(effect) is State.Stunned or State.Possessed or State.Taunted
            or State.Cursed or State.Bound or State.Burning or State.Frozen or State.Poisoned or State.Bleeding or State.Marked or State.Weaker);

    /// <summary>The colour of its sign.</summary>
    public static Element? ElementOf(EffectType effect) => StateOf(effect) is { } state ? Looks.Of(effect).Element ?? StateArt.ElementOf(state) : null;

    /// <summary>Called when something has changed.</summary>
    public void Update(AUnitView unit)
    {
        if (!Camera.CanRender) return;
        FindWanted(unit);
        for (var i = 0; i < _signs.Length; i++)
        {
            // A sign goes with the model that it hangs on.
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
            // What stands beside a figure has to stand beside it for whoever looks, also when the board lies across.
            BattleShape.Follow(sign, _ => sign.Transform.LocalRotation = BattleShape.ToPlayer);
        }
    }

    /// <returns>First what concerns the unit's will.</returns>
    internal IReadOnlyList<(State State, Element Element)?> FindWanted(AUnitView unit)
    {
        (_wanted[0], _wanted[1]) = (null, null);
        if (!unit.IsDisposed && !unit.IsDead() && unit.State != UnitState.Dying)
        {
            foreach (var (_, effect) in unit.Effects)
            {
                // What a unit always has is no news.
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

    /// <summary>The sign of a spell tells nobody which one it is.</summary>
    public static UnitEffectState? FindSpell(IVisualUnitData unit) => unit.Effects?.Values.FirstOrDefault(effect =>
        StateOf(effect.Type) is State.Possessed or State.Cursed && (effect.RemainingTurns != null || effect.SourceUnit != unit || IsSuffered(effect.Type)));

    /// <summary>Nobody does these to themselves, but they do not always tell who did.</summary>
    private static bool IsSuffered(EffectType effect) => effect is EffectType.Cursed or EffectType.Poisoned or EffectType.Bleeding or EffectType.Marked;

    /// <summary>Units bring themselves to it, but not before something has happened.</summary>
    private static bool ComesAndGoes(EffectType effect) => StateOf(effect) == State.Raging || effect == EffectType.Kaln_Concealed;

    /// <summary>Signs on a body that have no icon of their own, though players want to know what they mean.</summary>
    public static bool IsHarmWithoutIcon(EffectType effect) => IsSuffered(effect) || effect is EffectType.HeavyRailRifle_PendingTarget or EffectType.SeekerMissileFrequencyLock_Target;

    private void Want(State state) => Want(state, StateArt.ElementOf(state));

    private void Want(State state, Element element)
    {
        ref var place = ref _wanted[StateArt.IsOfWill(state) ? 0 : 1];
        if (place is { } other && other.State <= state) return;
        place = (state, element);
    }
}
