/*
 * Shows what hits, healing, repair and death do to a unit, from the flyouts and animations to the
 * last fade. Battle steps enter through GetHit, Heal, RestoreArmor and Repair, where MayExecute
 * drops steps that were already shown. Their amounts can be queued, and DequeueFlyouts shows the
 * balance and resets it. PlayHitOrDeath chooses between flinching, losing squad members and dying;
 * a death runs through Fall, StartDying and OnDeath, and PlayRemove later clears the body away.
 * PlayPreventDying undoes much of this for a unit that comes back, which is why OnDeath keeps the
 * list of its tiles.
 */
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

// Hits, healing, death, revival and fades. Queued values are added up until DequeueFlyouts shows them.
public abstract partial class AUnitView
{
    private const float FadeTime = 0.25f, RevivalFadeTime = 0.05f;
    /// <summary>
    /// Units with these ids make no death sound.
    /// </summary>
    private const string GemPile = "LootObj_GemPile", GoldPile = "LootObj_GoldPile";
    /// <summary>The seconds in which a dead body vanishes. The dust hides it only for a moment.</summary>
    private const float UnderDust = 0.12f;

    /// <summary>
    /// The name under which EffectsRedirector can suppress the death sound.
    /// </summary>
    internal const string DeathSound = "SFX_Die";
    private static readonly int _hitTrigger = Animator.Hash("Hit"), _deathTrigger = Animator.Hash("Death"), _reviveTrigger = Animator.Hash("Revive");

    /// <summary>
    /// Damage that waits for DequeueFlyouts. Derived classes can add to it, while the healed and
    /// repaired amounts below are added by Heal and RestoreArmor.
    /// </summary>
    private protected int _queuedHpDamage, _queuedArmorDamage, _queuedShieldDamage;
    private protected bool _queuedWasBlocked, _queuedWasEvaded;
    private int _queuedHpHealed, _queuedArmorRepaired;
    private bool _queuedWasWoundedBeforeHeal, _noHealEffect;
    /// <summary>
    /// A new shield waits in _nextShield until UpdateShieldView makes it the current one.
    /// </summary>
    private ShieldView? _nextShield, _currentShield;

    /// <summary>Whether hits don't turn the unit towards the attacker.</summary>
    public bool PreventOnHitRotation { set => _preventOnHitRotation = value; }
    private protected bool _preventOnHitRotation;

    /// <summary>
    /// Checks the step here, so that the derived classes' GetHitInternal only has to deal with hits
    /// that may be shown.
    /// </summary>
    public void GetHit(StepMessage step, bool queueUpdate, bool isLastHitFromThisAttack, bool setStepExecuted, Vector3? attackerPosition = null)
    {
        if (MayExecute(step, setStepExecuted, "GetHit")) GetHitInternal(step, queueUpdate, isLastHitFromThisAttack, attackerPosition);
    }

    protected abstract void GetHitInternal(StepMessage step, bool queueUpdate, bool isLastHitFromThisAttack, Vector3? attackerPosition);

    /// <returns>The health that was gained.</returns>
    public int Heal(StepMessage step, bool queueUpdate, bool showEffect, bool setStepExecuted, int members)
    {
        if (!MayExecute(step, setStepExecuted, "Heal")) return 0;
        var health = Latest(step, TagKey.UnitStats_RemainingHealth, Health);
        // An effect can spoil the healing, so that it lowers the health.
        if (step.Tags.GetValueOrDefault(TagKey.Amount, 1) > 0) health = Math.Max(Health, health);
        // Taken before the health is updated. With an Amount of 0 or less it can be negative: from
        // 20 to 15 gives -5, which the flyout shows as 5 damage. A missing Amount counts as 1, so
        // the health then can't fall.
        var healed = health - Health;
        _queuedHpHealed += healed;
        // The tag decides if it is present; without it, a gain of health is taken as proof of a
        // wound.
        var wasWounded = step.Tags.TryGetValue(TagKey.UnitStats_WasWoundedBeforeHeal, out var wounded) ? wounded == 1 : healed > 0;
        _queuedWasWoundedBeforeHeal = wasWounded;
        UpdateRemainingHealth(health);
        if (!queueUpdate) DequeueFlyouts();
        // A unit at full health still gets the effect if it was wounded before or lost a negative
        // effect.
        var isHelped = healed > 0 || wasWounded || step.Tags.GetValueOrDefault(TagKey.UnitStats_RemovedNegativeUnitEffects) > 0;
        if (isHelped && showEffect && !_noHealEffect) PlayHealEffect();
        FadeInHealedMembers(members);
        return healed;
    }

    /// <returns>The armour that was gained.</returns>
    public int RestoreArmor(StepMessage step, bool queueUpdate, bool showEffect, bool setStepExecuted)
    {
        if (!MayExecute(step, setStepExecuted, "RestoreArmor")) return 0;
        // Max keeps the armour from falling, whatever the step says. Unlike Heal, this has no case
        // in which it goes down.
        var armor = Math.Max(Armor, Latest(step, TagKey.UnitStats_RemainingArmor, Armor));
        var repaired = armor - Armor;
        _queuedArmorRepaired += repaired;
        UpdateRemainingArmor(armor);
        if (!queueUpdate) DequeueFlyouts();
        if (repaired > 0 && showEffect) PlayHealEffect();
        return repaired;
    }

    public void Repair(StepMessage step, bool queueUpdate, bool setStepExecuted, int members)
    {
        if (!MayExecute(step, setStepExecuted, "Repair")) return;
        // Repair has already marked the step, so both calls must get false for setStepExecuted;
        // with true they would warn and return 0. Both queue their amounts, so that health and
        // armour share one flyout, and leave their own effect out in favour of the repair effect.
        var gained = Heal(step, true, false, false, members) + RestoreArmor(step, true, false, false);
        if (!queueUpdate) DequeueFlyouts();
        if (gained > 0) PlayRepairEffect();
        PooledView?.ShowAsActive(_isUnitActive);
    }

    /// <summary>Runs an action without the usual effect of healing, for abilities that have their own.</summary>
    public void ExecuteWithoutHealEffect(Action action)
    {
        // The flag covers only what runs before action returns. Healing that action starts for
        // later shows its effect again. The finally block resets the flag even if action throws.
        _noHealEffect = true;
        try
        {
            action();
        }
        finally
        {
            _noHealEffect = false;
        }
    }

    /// <summary>
    /// Shows damage minus healing: 10 damage and 4 healed give a loss of 6. The queue is emptied
    /// afterwards, or the next flyout would show the same amounts again.
    /// </summary>
    public void DequeueFlyouts()
    {
        if (_isDisposed) return;
        ShowHpArmorFlyout(
            _queuedHpDamage - _queuedHpHealed, _queuedArmorDamage - _queuedArmorRepaired, _queuedShieldDamage, _queuedWasBlocked, _queuedWasEvaded,
            _queuedWasWoundedBeforeHeal);
        _queuedHpDamage = _queuedArmorDamage = _queuedShieldDamage = _queuedHpHealed = _queuedArmorRepaired = 0;
        _queuedWasBlocked = _queuedWasEvaded = _queuedWasWoundedBeforeHeal = false;
    }

    /// <summary>
    /// The callback looks at the unit when it is called, not now. It gives null once the unit is
    /// disposed or has had its last fade, and the default value if there is no model.
    /// </summary>
    public void ShowHpArmorFlyout(int hpDamage, int armorDamage, int shieldDamage, bool wasBlocked, bool wasEvaded, bool wasWoundedBeforeHeal)
    {
        if (!_isDisposed)
            _actions.FlyoutHpAndArmorAndShieldChange(hpDamage, armorDamage, shieldDamage, Transform.Position, wasBlocked, wasEvaded, wasWoundedBeforeHeal, ArmorType, IsFriend,
                () => _isDisposed || _finalFadeAlreadyHappened ? null : PooledView?.Recoil.Away ?? default);
    }

    public void ShowFledFlyout() => _actions.FlyoutFled(Transform.Position);
    public void ShowExecutedFlyout() => _actions.FlyoutExecuted(Transform.Position);
    public void ShowMissedFlyout() => _actions.FlyoutMissed(Transform.Position);

    /// <summary>
    /// Expects health, shield and AliveMembers to be up to date already, because it reads them to
    /// choose what to play.
    /// </summary>
    public void PlayHitOrDeath(
        bool hpOrArmorIsRemoved, bool shieldIsRemoved, bool wasOverkill, bool wasMemberKilled, bool isLastHitFromThisAttack, int numMembersKilled)
    {
        if (IsDyingOrDead) return;
        if (hpOrArmorIsRemoved || shieldIsRemoved) _soundPlayer.OnUnitHit();
        if (Health >= 1 && Shield > 0 && shieldIsRemoved) PlayShieldHit();
        var isDowned = IsDowned();
        // Units that began without health don't flinch or lose members here; they only fall when
        // downed. Machines of war take the normal path.
        if (InitialHealth == 0 && !IsMachineOfWar())
        {
            if (isDowned) PlayDead();
            return;
        }
        if (wasMemberKilled) PlayMembersDead(numMembersKilled);
        if (isDowned)
        {
            // The fall waits for the last hit. If the second of three hits downs the unit, that
            // hit only makes it flinch, and the third brings the death.
            if (!isLastHitFromThisAttack) PlayOnlyHitAnimation();
            else if (PlayDeathAnimationOnHit) PlayDeadOrOverkill(wasOverkill);
        }
        else if (!wasMemberKilled && hpOrArmorIsRemoved)
        {
            PlayOnlyHitAnimation();
        }
    }

    /// <summary>
    /// The trigger is set in any living state, but the state changes only from Idle, so that a
    /// running attack or move keeps its own.
    /// </summary>
    public void PlayOnlyHitAnimation()
    {
        if (IsDyingOrDead) return;
        SetAnimatorTrigger(_hitTrigger);
        if (State == UnitState.Idle) SetState(UnitState.StartingHit);
    }

    public void PlayBlockAnimation(Vector3? attackerPosition, UnitView? attacker)
    {
        if (IsDyingOrDead) return;
        OnBlockAnimationPlay?.Invoke(attackerPosition, attacker!);
        SetAnimatorParameter("Block", true);
    }

    public void PlayShieldHit()
    {
        // Without a visible shield the unit itself flinches.
        if (_currentShield != null) _currentShield.PlayHit();
        else PlayOnlyHitAnimation();
    }

    public void PlayDead() => Fall(isOverkill: false);
    public void PlayOverkill() => Fall(isOverkill: true);
    public void PlayDeadOrOverkillIfNotAlready(bool isOverkill) => PlayDeadOrOverkill(isOverkill);

    public void PlayDeadOrOverkill(bool isOverkill)
    {
        if (isOverkill) PlayOverkill();
        else PlayDead();
    }

    /// <summary>
    /// The common path of both kinds of death. A prevented death becomes a mere hit, and a unit
    /// that is already dying isn't felled twice. The move is finished first, and StartDying comes
    /// last, after the effects of the chosen kind.
    /// </summary>
    private void Fall(bool isOverkill)
    {
        if (IsDyingOrDead) return;
        if (IsDeathPrevented)
        {
            PlayOnlyHitAnimation();
            return;
        }
        FinishMove();
        BattleFeel.Fall(this);
        // An overkill replaces the death timeline and its sound; the death animation follows in
        // both cases through StartDying.
        if (isOverkill)
        {
            PlayOverkillEffect();
        }
        else
        {
            PlayTimeline(UnitTimelines.Type.Death);
            PlayDeathSound();
        }
        StartDying();
    }

    /// <summary>
    /// Depending on the unit type, this plays nothing, only the flyout, or the effect with sound
    /// and flyout.
    /// </summary>
    public void PlayOverkillEffect()
    {
        if (_isDisposed || _unitType.PlayNoOverkill) return;
        if (_unitType.PlayNoOverkillEffect)
        {
            _actions.FlyoutOverkillAttack(Transform.Position);
            return;
        }
        var (effect, sound) = (_gameViewSetup.defaultOverkillEffect, _gameViewSetup.defaultOverkillSound);
        foreach (var custom in _gameViewSetup.customOverkillEffects)
        {
            // An entry for the faction without a sound sets the effect, but the search goes on. If
            // A has effect X and no sound, and a later B has effect Y and sound S, the result is Y
            // with S. Without a B, X plays with the default sound.
            if (custom.FactionId != FactionId) continue;
            effect = custom.OverkillEffect;
            if (custom.OverkillSound == null) continue;
            sound = custom.OverkillSound;
            break;
        }
        if (effect == null) return;
        _soundPlayer.OnOverkill(ObjectTransform.SceneObject, sound);
        EffectPool.Get(effect, Transform.Position, Transform.Rotation);
        _effects.Overkill();
        _actions.FlyoutOverkillAttack(Transform.Position);
    }

    /// <summary>
    /// Hides what belongs to a living unit and frees its tiles. The list _feetTiles itself is kept,
    /// because the last fade and a revival still read it.
    /// </summary>
    public void OnDeath()
    {
        HideHealthAndArmorBar(1);
        HideAllSelectionVisualizations();
        Ring?.SceneObject.SetActive(false);
        PlayShieldDeath();
        _states.Update(this);
        // The plants stay flat until the body is gone.
        Tread(_feetTiles);
        RemoveFromTiles(clearFeetTiles: false);
    }

    public void PlayDeathSound()
    {
        if (_unitType.unitId is not (GemPile or GoldPile) && !EffectsRedirector.IsPrevented(DeathSound)) _soundPlayer.OnUnitKilled();
    }

    // Squads, whose first member is the model itself
    public void PlayMembersDead(int numMembersKilled)
    {
        // Needs AliveMembers to be lowered already, since the indexes of the dead are counted from
        // it.
        SetState(UnitState.Hit);
        for (var i = numMembersKilled - 1; i >= 0; i--)
        {
            PlayMemberDead(i);
            PlayMemberFadeOutEffect(i);
        }
    }

    public void PlayMemberDead(int indexOffset)
    {
        if (IsDyingOrDead) return;
        FinishMove();
        SetMemberAnimatorTrigger(GetLastDeadMemberReferenceIndex(indexOffset), _deathTrigger);
    }

    public void PlayMemberFadeOutEffect(int indexOffset) =>
        UnitMembers?.PlayFadeOutEffectForOne(true, GetLastDeadMemberReferenceIndex(indexOffset), _deathAnimationHashes, _removedAnimationHashes);

    /// <summary>
    /// UnitMembers leaves out the model, so its index 0 is the second soldier. With 5 soldiers of
    /// whom 2 just died, AliveMembers is 3, and offsets 0 and 1 give the indexes 2 and 3, the
    /// fourth and fifth soldiers.
    /// </summary>
    public int GetLastDeadMemberReferenceIndex(int offset) => offset + AliveMembers - 1;
    public int GetNumDeadMembers() => InitialMembers - AliveMembers;

    /// <summary>
    /// Only a growing number has an effect, so passing the same or a smaller one changes nothing.
    /// </summary>
    public void FadeInHealedMembers(int members)
    {
        if (AliveMembers >= members) return;
        var previous = AliveMembers;
        // Set before the listeners are told, so that they read the new number.
        AliveMembers = members;
        NotifyStatChangeListeners();
        // Starts at 1 at least, because soldier 0 is the model and has no entry in UnitMembers.
        // Going from 3 to 5 members shows the indexes 2 and 3 again.
        for (var i = Math.Max(previous, 1); i < members; i++)
        {
            if (UnitMembers?.GetMember(i - 1) is not { } member) continue;
            // Stops a fade that may still be running from the member's death before the member is
            // shown.
            UnitMembers.StopFade(i - 1);
            member.RootObject.SetActive(true);
            UnitMembersReference.PlayFadeInEffect(member);
            member.Animator.Set("Revive", true);
        }
    }

    /// <summary>Plays a prevented death, after which the unit comes back.</summary>
    public void PlayPreventDying()
    {
        SetAnimatorStateForRevive();
        // Lets the unit have a last fade again when it really dies later.
        _finalFadeAlreadyHappened = false;
        PlayFadeIn(null, RevivalFadeTime, dontFadeIfVisible: true);
        if (!_unitType.DontPlayReviveEffect) PlayReviveEffect(0);
        SetState(UnitState.Reviving);
        // The tiles and the squad no longer know a dead unit, so it is added again.
        foreach (var tile in _feetTiles)
        {
            // Only free tiles are taken back, so a unit that has meanwhile moved there keeps its
            // tile.
            if (!tile.HasUnitId()) tile.SetUnitId(Id);
        }
        Tread([]);
        // A squad with nobody left gets one member back, which is the model.
        if (AliveMembers == 0) UpdateAliveMembers(1);
        Ring?.SceneObject.SetActive(true);
        ShowHealthAndArmorBar();
    }

    public void SetAnimatorStateForRevive()
    {
        SetAnimatorParameter("Aiming", false);
        // Members are skipped, because FadeInHealedMembers revives those that return.
        SetAnimatorTrigger(_reviveTrigger, skipMembers: true);
    }

    /// <summary>
    /// A variant outside the list gives null, for which SpawnEffect does nothing.
    /// </summary>
    public void PlayReviveEffect(int visualVariant) => SpawnEffect(_gameViewSetup.reviveEffects.ElementAtOrDefault(visualVariant));
    public void PlayHealEffect()
    {
        SpawnEffect(_gameViewSetup.healingEffect);
        BattleFeel.Mended(this, Art.Element.Nature);
    }

    public void PlayRepairEffect()
    {
        SpawnEffect(_gameViewSetup.repairEffect);
        BattleFeel.Mended(this, Art.Element.Energy);
    }

    /// <summary>
    /// The clone isn't attached to the unit, so it stays where the chest was at the time of the
    /// hit.
    /// </summary>
    public void PlayHitEffect()
    {
        if (_isDisposed || _gameViewSetup.hitEffect is not { } effect) return;
        EngineObject.Clone(effect).Transform.Position = GetPivotPoint(UnitViewPivotPoint.Chest).Position;
    }

    /// <summary>
    /// Each path calls onFinish or hands it to the fade, so a caller can wait for it even if there
    /// is nothing to fade.
    /// </summary>
    public void PlayFadeIn(Action? onFinish = null, float fadeTime = FadeTime, bool dontFadeIfVisible = false)
    {
        if (GetFadeEffect() is { } fade)
        {
            // A fully visible unit returns early if asked, and its squad members then don't fade
            // in either.
            if (fade.AlphaAmount >= 1 && dontFadeIfVisible)
            {
                onFinish?.Invoke();
                return;
            }
            fade.SceneObject.SetActive(true);
            fade.FadeIn(fadeTime, onFinish);
        }
        else
        {
            onFinish?.Invoke();
        }
        UnitMembers?.PlayFadeIn();
    }

    public void PlayFadeEffect(Action? onFinish, bool isFinalFade, float fadeTime)
    {
        // Members fade alongside the model, but onFinish depends on the model's fade alone.
        UnitMembers?.PlayFadeEffect(isFinalFade, _deathAnimationHashes, _removedAnimationHashes);
        if (GetFadeEffect() is { } fade)
        {
            fade.SceneObject.SetActive(true);
            fade.FadeOut(fadeTime, onFinish);
        }
        else
        {
            onFinish?.Invoke();
        }
    }

    /// <summary>Plays the last fade. Only the first call has an effect.</summary>
    public void PlayFinalFadeEffect(Action? onFinish, float fadeTime)
    {
        // Later calls still report that they are done, or a caller waiting to remove the unit
        // would wait forever.
        if (_isDisposed || _finalFadeAlreadyHappened)
        {
            onFinish?.Invoke();
            return;
        }
        _finalFadeAlreadyHappened = true;
        if (IsDyingOrDead)
        {
            BattleFeel.Vanish(this, _feetTiles.Exists(tile => tile.HasUnitId() || tile.HasPlants));
            // Shortens the fade of a dead unit but doesn't lengthen it: 0.25 becomes 0.12, while
            // 0.05 stays.
            fadeTime = MathF.Min(fadeTime, UnderDust);
        }
        Ring?.SceneObject.SetActive(false);
        PlayFadeEffect(onFinish, true, fadeTime);
    }

    public void PlayFinalFade(Action? onFinish, float fadeTime) => PlayFinalFadeEffect(onFinish, fadeTime);
    /// <summary>
    /// Doesn't count as the last fade, so PlayFinalFade still works afterwards.
    /// </summary>
    public void PlayTemporaryFade(Action? onFinish, float fadeTime) => PlayFadeEffect(onFinish, false, fadeTime);

    /// <summary>Removes the unit from the board, and calls back when it is no longer visible.</summary>
    public void PlayRemove(Action onFinish, float fadeTime)
    {
        // Types without a fade either wait, for their own duration or for fadeTime, or call back
        // at once.
        if (!_unitType.PlayNoFadeOnDeath) PlayFinalFadeEffect(onFinish, fadeTime);
        else if (_unitType.UseDelayOnDeath)
            Tween.Pause(_unitType.UseCustomDelayOnDeathDuration ? _unitType.CustomDelayOnDeathDuration : fadeTime).OnDone(() => onFinish?.Invoke());
        else onFinish?.Invoke();
    }

    /// <summary>Puts a shield around the unit, in the size of its template.</summary>
    public void RaiseShield(ShieldView shield)
    {
        shield.Transform.SetParent(ObjectTransform, false);
        shield.Transform.LocalPosition = default;
        // Cancels the scale of the parent: under a parent of scale 2 the shield gets 0.5, and so
        // keeps the size of its template.
        shield.Transform.LocalScale = Vector3.One / ObjectTransform.LocalScale;
        SetNextShieldView(shield);
        shield.PlayStart();
    }

    public void SetNextShieldView(ShieldView shieldView)
    {
        _nextShield = shieldView;
        // Shown at once only if the unit has shield points and no shield is visible. Otherwise it
        // waits for UpdateShieldView.
        if (_currentShield == null && Shield > 0) UpdateShieldView();
    }

    public void UpdateShieldView()
    {
        if (_nextShield == null) return;
        // The old shield has to go before the swap, because afterwards _currentShield is already
        // the new one.
        DisposeShieldView();
        (_currentShield, _nextShield) = (_nextShield, null);
        HoldShield(true);
    }

    /// <summary>Sets the pose behind a shield, which some units have.</summary>
    private void HoldShield(bool isUp)
    {
        if (_currentShield?.ShieldIdleBlendParameterName is not (null or "") and var pose) SetAnimatorParameter(pose, isUp);
    }

    public void PlayShieldDeath()
    {
        if (_currentShield is not { } shield) return;
        // Must come before _currentShield is cleared, since the name of the pose is read from it.
        HoldShield(false);
        shield.PlayDeath();
        _currentShield = null;
    }

    public bool GetVisualNoRotationOnHit() => _unitType.NoRotationOnHit;

    /// <summary>
    /// The state is set before OnDeath, which updates _states from this unit and should find it
    /// dying.
    /// </summary>
    private void StartDying()
    {
        SetAnimatorTrigger(_deathTrigger, applyMemberOffset: false);
        SetState(UnitState.Dying);
        OnDeath();
    }

    /// <summary>Whether the step may still be shown, because each one is shown only once. With <paramref name="setStepExecuted"/> it counts as shown from now on.</summary>
    private bool MayExecute(StepMessage step, bool setStepExecuted, string caller)
    {
        // A disposed unit refuses the step without marking it as shown.
        if (_isDisposed) return false;
        // Without the flag the step is neither checked nor marked. Repair relies on this to use
        // one step for both healing and armour.
        if (!setStepExecuted) return true;
        if (!step.WasExecuted)
        {
            step.SetExecuted();
            return true;
        }
        KalnViewLogger.Log(
            $"UnitView.{caller}: executing step that has already been executed", LogTopic.BattleVisuals, LogLevel.Warning, StackDict.New("messagePath", step.GetPath()));
        return false;
    }

    /// <summary>
    /// The clone becomes a child of the unit and so moves with it. A missing template is allowed
    /// and shows nothing.
    /// </summary>
    private void SpawnEffect(SceneObject? template)
    {
        if (_isDisposed || template == null) return;
        EngineObject.Clone(template, Transform).Transform.LocalPosition = default;
    }
}
