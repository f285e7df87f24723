using System.Collections.Concurrent;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Shows what lasts on a unit: the most urgent thing that concerns its will, and the most urgent one around its body. All else is told by the icons.</summary>
internal sealed class UnitStates
{
    /// <summary>What names speak of; the first word that fits holds.</summary>
    private static readonly (string Word, State State)[] _words =
    [
        ("Stun", State.Stunned), ("Incapacitated", State.Stunned), ("GlimbrassCage", State.Stunned), ("Taunter", State.Bonded), ("MindControl", State.Possessed), ("Possess", State.Possessed),
        ("Neuroparasite", State.Possessed), ("AutomaticUnit", State.Possessed),
        ("Taunt", State.Taunted), ("ForcedInMelee", State.Taunted), ("Curse", State.Cursed), ("Doom", State.Cursed), ("Fear", State.Cursed), ("Terror", State.Cursed), ("PsychicStalk", State.Cursed),
        ("Darkness", State.Cursed),
        ("Conceal", State.Hidden), ("Camo", State.Hidden), ("Hidden", State.Hidden), ("Infiltrate", State.Hidden), ("Shroud", State.Hidden), ("Bond", State.Bonded), ("Lifewards", State.Bonded),
        ("SwornProtector", State.Bonded),
        ("MomentShackle", State.Shielded), ("Pinned", State.Bound), ("BlockMovement", State.Bound), ("SpiderWeb", State.Bound), ("Vines", State.Bound), ("Shackle", State.Bound), ("Rage", State.Raging),
        ("Fury", State.Raging), ("Thirst", State.Raging), ("Wrath", State.Raging),
        ("Immunity", State.Shielded), ("Guard", State.Shielded), ("Shelled", State.Shielded), ("Fire", State.Burning), ("Burn", State.Burning), ("Molten", State.Burning), ("Ice", State.Frozen), ("Frozen", State.Frozen),
        ("Cold", State.Frozen), ("Poison", State.Poisoned), ("Toxin", State.Poisoned),
        ("Contaminated", State.Poisoned), ("Flies", State.Poisoned), ("Bleeding", State.Bleeding), ("Shield", State.Shielded), ("ForceField", State.Shielded), ("Armor", State.Shielded), ("Reduc", State.Shielded),
        ("Bulwark", State.Shielded),
        ("Marked", State.Marked), ("Supercharge", State.Marked), ("Revealed", State.Marked), ("Target", State.Marked), ("KillOnSight", State.Marked), ("Lumivex", State.Marked), ("Heal", State.Mending), ("Revive", State.Mending),
        ("Resurrect", State.Mending),
    ];

    /// <summary>These have no icon, but whoever does not see them is surprised by what happens next.</summary>
    private static readonly Dictionary<EffectType, State> _withoutIcon = new()
    {
        [EffectType.Incapacitated] = State.Stunned, [EffectType.Taunted_OnlySpecificTargets] = State.Taunted, [EffectType.Duel_Taunt] = State.Taunted, [EffectType.HolyDuel_Taunt] = State.Taunted,
        [EffectType.Cursed] = State.Cursed, [EffectType.Burrowers_Hidden] = State.Hidden, [EffectType.Kaln_Concealed] = State.Hidden, [EffectType.Untargetable] = State.Hidden,
        [EffectType.IceElementalBond] = State.Bonded, [EffectType.PinDown_BlockMovement] = State.Bound, [EffectType.Vines_BlockMovement] = State.Bound,
        [EffectType.Poisoned] = State.Poisoned, [EffectType.Bleeding] = State.Bleeding, [EffectType.ShelledUp] = State.Shielded,
        [EffectType.Marked] = State.Marked, [EffectType.ValkyrieStrike_Effect] = State.Marked, [EffectType.SeekerMissileFrequencyLock_Target] = State.Marked, [EffectType.HeavyRailRifle_PendingTarget] = State.Marked,
        [EffectType.HeroicRage_ExtraDmg] = State.Raging, [EffectType.FireRage_ExtraDmg] = State.Raging, [EffectType.BlackRage_ExtraDamage] = State.Raging,
        [EffectType.MightOfHeroes_ExtraDamage] = State.Stronger, [EffectType.RoyalFanfare_ExtraDmg] = State.Stronger, [EffectType.HornOfDespair_ExtraDmg] = State.Stronger,
        [EffectType.KillCommand_ExtraDmg] = State.Stronger, [EffectType.TakeThis_ExtraDmg] = State.Stronger, [EffectType.HornOfDespair_DmgReduction] = State.Weaker,
    };

    private const float OfGiants = 2;

    private static readonly ConcurrentDictionary<EffectType, State?> _known = new();

    private readonly (State State, Element Element)?[] _wanted = new (State, Element)?[2];
    private readonly (State State, Element Element)?[] _shown = new (State, Element)?[2];
    private readonly StateSign?[] _signs = new StateSign?[2];

    /// <summary>What an effect looks like; nothing for what a player is not told about.</summary>
    public static State? StateOf(EffectType effect)
    {
        if (_known.TryGetValue(effect, out var known)) return known;
        return _known[effect] = Find();

        State? Find()
        {
            var (isBuff, isDebuff) = (StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(effect), StaticBattleRules.Effect.IsUnitEffectShownAsGenericDebuff(effect));
            if (!isBuff && !isDebuff && !StaticBattleRules.Effect.HasUniqueIcon(effect)) return _withoutIcon.TryGetValue(effect, out var own) ? own : null;
            var name = effect.ToString();
            foreach (var (word, state) in _words)
                // Who strikes less than before is not protected.
                if (name.Contains(word, StringComparison.Ordinal)) return isDebuff && state == State.Shielded ? State.Weaker : state;
            return isDebuff ? State.Weaker : State.Stronger;
        }
    }

    /// <summary>Whether nobody would want to have it.</summary>
    public static bool IsHarm(EffectType effect) => StaticBattleRules.Effect.IsUnitEffectShownAsGenericDebuff(effect)
        || !StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(effect) && (effect == EffectType.Taunted_CantUseAbility || StateOf(effect) is State.Stunned or State.Possessed or State.Taunted
            or State.Cursed or State.Bound or State.Burning or State.Frozen or State.Poisoned or State.Bleeding or State.Marked or State.Weaker);

    /// <summary>The colour of its sign.</summary>
    public static Element? ElementOf(EffectType effect) => StateOf(effect) is { } state ? EffectArt.ElementOf(effect.ToString(), StateArt.ElementOf(state)) : null;

    /// <summary>Called when something has changed.</summary>
    public void Update(AUnitView unit)
    {
        if (!Camera.CanRender) return;
        (_wanted[0], _wanted[1]) = (null, null);
        if (!unit.IsDisposed && !unit.IsDead() && unit.State != UnitState.Dying)
        {
            foreach (var (_, effect) in unit.Effects)
            {
                // What a unit always has is no news.
                if (StateOf(effect.Type) is { } state && (effect.RemainingTurns != null || state < State.Stronger && (effect.SourceUnit != unit || IsSuffered(effect.Type)))) Want(state, ElementOf(effect.Type)!.Value);
            }
            if (unit.Shield > 0) Want(State.Shielded);
            foreach (var view in unit.ViewEffects.Keys)
            {
                if (view == ViewEffectType.TileFire) Want(State.Burning);
                else if (view == ViewEffectType.TileIce) Want(State.Frozen);
                else if (view == ViewEffectType.TileContaminated) Want(State.Poisoned);
            }
        }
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

    /// <summary>The sign of a spell tells nobody which one it is.</summary>
    public static UnitEffectState? FindSpell(IVisualUnitData unit) => unit.Effects?.Values.FirstOrDefault(effect =>
        StateOf(effect.Type) is State.Possessed or State.Cursed && (effect.RemainingTurns != null || effect.SourceUnit != unit || IsSuffered(effect.Type)));

    /// <summary>Nobody does these to themselves, but they do not always tell who did.</summary>
    private static bool IsSuffered(EffectType effect) => effect is EffectType.Cursed or EffectType.Poisoned or EffectType.Bleeding or EffectType.Marked;

    private void Want(State state) => Want(state, StateArt.ElementOf(state));

    private void Want(State state, Element element)
    {
        ref var place = ref _wanted[StateArt.IsOfWill(state) ? 0 : 1];
        if (place is { } other && other.State <= state) return;
        place = (state, element);
    }
}
