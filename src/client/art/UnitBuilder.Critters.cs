/*
 * Assembles low, non-human figures from simple solids: animals, a ghost, a drone, a pack creature
 * and a tank. Critter picks a body by the name of the figure, and shares Face and Peeper between
 * its cases; Mite and Tank are separate bodies with fixed shapes. They work through shared state:
 * On gives a bone its pivot and makes it the current one, and what _s builds next belongs to that
 * bone, so a shape moved past a call of On changes what it moves with. Bones left without a pivot
 * get one at the end of Critter and Tank, and _tips records a point with its bone.
 */
using Engine;

namespace Art;

// Small animals and spirits: a round body in one colour, and large eyes that are seen from above and from the side
internal partial class UnitBuilder
{
    /// <summary>
    /// Each case builds around its own origin, with the ground at 0 and the front at +Z. A case may
    /// leave bones without a pivot and add no tip, as the steps after the switch fill both in.
    /// </summary>
    private void Critter()
    {
        // The whole figure is built within this lift and scale. The claw of a crab bends at x
        // 1.25, which 0.95 brings to about 1.19, where 1.15 would give 1.44.
        using var up = _s.At(new(0, _look.Floats ? 0.85f : 0, 0), scale: _look.Figure == "crab" ? 0.95f : 1.15f);
        On(Root, new(0, 0.5f, 0));
        Paint low = new(_main.Color.Dark(0.35f), 0.2f), pale = new(_main.Color.Light(0.45f), 0.1f);
        // Pairs of thin legs, built after the switch. It stays 0 for bodies that have no legs or
        // build their own.
        var legs = 0;
        switch (_look.Figure)
        {
            case "bug":
                _s.Ball(_main, new(0, 0.62f, -0.25f), 0.78f, 0.56f, 0.86f, 12);
                // The outline is drawn flat and turned by 90 degrees to stand along the back. It
                // rises 0.61 over the centre of a ball that is 0.56 high, so 0.05 of it shows as a
                // ridge.
                using (_s.At(new(0, 0.62f, -0.25f), yaw: 90)) _s.Plate(_dark, 0.09f, 0.1f, 0, new(-0.86f, 0), new(0.80f, 0), new(0.62f, 0.42f), new(0, 0.61f), new(-0.62f, 0.42f));
                Face(low, new(0, 0.62f, 0.68f), 0.42f);
                // Face has left Skull as the current bone, so the horn moves with the head.
                _s.Horn(_bone, 0.13f, 0.02f, new(0, 0.80f, 0.98f), new(0, 1.05f, 1.25f), new(0, 1.45f, 1.25f));
                legs = 3;
                break;
            case "crab":
                _s.Ball(_main, new(0, 0.66f, 0), 1, 0.46f, 0.66f, 12);
                On(Skull, new(0, 0.8f, 0.3f));
                _s.Both(_ => { _s.Limb(low, new(0.26f, 0.9f, 0.36f), new(0.30f, 1.30f, 0.42f), 0.09f, 0.09f, 6); Peeper(new(0.30f, 1.42f, 0.44f), 0.21f); });
                // Shapes are given for the side at +X, which is the left one, and Both mirrors
                // them. Each claw has an arm bone of its own.
                _s.Both(side =>
                {
                    On(side > 0 ? LeftArm : RightArm, new(0.8f, 0.7f, 0.4f));
                    _s.Limb(low, new(0.80f, 0.66f, 0.36f), new(1.05f, 0.90f, 0.80f), 0.15f, 0.15f, 6);
                    _s.Horn(_main, 0.32f, 0.03f, new(1.02f, 0.85f, 0.78f), new(1.25f, 1.20f, 1.0f), new(1.02f, 1.68f, 1.0f));
                    _s.Horn(pale, 0.22f, 0.03f, new(0.92f, 0.95f, 0.84f), new(0.74f, 1.22f, 1.0f), new(0.84f, 1.55f, 1.0f));
                });
                legs = 3;
                break;
            case "frog":
                _s.Ball(_main, new(0, 0.66f, -0.16f), 0.72f, 0.60f, 0.78f, 12);
                _s.Ball(pale, new(0, 0.52f, 0.20f), 0.56f, 0.46f, 0.52f, 10);
                On(Skull, new(0, 0.9f, 0.2f));
                _s.Ball(_main, new(0, 1.10f, 0.36f), 0.74f, 0.38f, 0.56f, 12);
                _s.Block(_dark, new(0, 0.93f, 0.62f), 0.96f, 0.09f, 0.32f, 0.03f);
                _s.Both(_ => { _s.Ball(_main, new(0.40f, 1.42f, 0.34f), 0.27f, 0.25f, 0.25f, 8); Peeper(new(0.42f, 1.46f, 0.48f), 0.22f); });
                _s.Both(side =>
                {
                    On(side > 0 ? LeftLeg : RightLeg, new(0.6f, 0.5f, -0.3f));
                    _s.Ball(low, new(0.74f, 0.50f, -0.34f), 0.26f, 0.38f, 0.50f, 8);
                    _s.Block(low, new(0.82f, 0, 0.02f), 0.36f, 0.13f, 0.62f, 0.04f);
                    // The foreleg stays on the bone of the hind leg, so both legs of a side move
                    // together.
                    _s.Limb(low, new(0.46f, 0.60f, 0.46f), new(0.52f, 0.12f, 0.66f), 0.13f, 0.12f, 6);
                    _s.Block(low, new(0.54f, 0, 0.76f), 0.32f, 0.12f, 0.36f, 0.04f);
                });
                break;
            case "tadpole":
                // Face comes first and no other bone is chosen after it, so tail, fin and legs all
                // move with the head.
                Face(_main, new(0, 0.74f, 0.28f), 0.70f);
                _s.Horn(_main, 0.44f, 0.05f, new(0, 0.70f, -0.10f), new(0.10f, 0.62f, -0.75f), new(-0.16f, 0.80f, -1.2f), new(0.05f, 1.25f, -1.45f));
                using (_s.At(new(0, 0.92f, -0.75f), yaw: 90)) _s.Plate(pale, 0.07f, 0.1f, 0, new(-0.55f, -0.1f), new(0.50f, -0.1f), new(0.68f, 0.55f), new(0.1f, 0.34f));
                _s.Both(_ => _s.Horn(low, 0.14f, 0.05f, new(0.42f, 0.45f, 0.1f), new(0.70f, 0.28f, 0.2f), new(0.74f, 0.04f, 0.4f)));
                break;
            case "fish":
                // A loft rises along Y, and the pitch lays it along Z: the ring at -1.05 is the
                // tail, the one at 0.92 the mouth. The second radius becomes the height, so the
                // body is 0.46 to a side and 0.62 up.
                using (_s.At(new(0, 0.8f, 0), pitch: 90)) _s.Loft(_main, 10, new(-1.05f, 0.08f, 0.16f), new(-0.60f, 0.30f, 0.42f), new(0.05f, 0.46f, 0.62f), new(0.60f, 0.40f, 0.50f), new(0.92f, 0.16f, 0.22f));
                using (_s.At(new(0, 0.8f, -1.0f), yaw: 90)) _s.Plate(_trim, 0.12f, 0.1f, 0, new(-0.15f, 0), new(0.48f, -0.62f), new(0.34f, 0), new(0.48f, 0.66f));
                using (_s.At(new(0, 1.26f, -0.1f), yaw: 90)) _s.Plate(_trim, 0.12f, 0.1f, 0, new(-0.50f, 0), new(0.50f, 0), new(0.56f, 0.42f), new(0.05f, 0.50f));
                _s.Both(_ => { Peeper(new(0.36f, 0.98f, 0.52f), 0.23f); using (_s.At(new(0.40f, 0.62f, 0.05f), roll: -35)) _s.Plate(_trim, 0.09f, 0.1f, 0, new(0, -0.14f), new(0.55f, -0.30f), new(0.50f, 0.10f), new(0, 0.14f)); });
                break;
            case "bee":
                // Rings step back by 0.30, which is also their depth to each side, so neighbours
                // overlap. Radii across shrink from 0.50 to 0.29 as the body sinks towards the
                // sting.
                for (var i = 0; i < 4; i++) _s.Ball(i % 2 == 0 ? _main : _dark, new(0, 0.84f - i * 0.13f, 0.06f - i * 0.30f), 0.50f - i * 0.07f, 0.48f - i * 0.07f, 0.30f, 10);
                _s.Horn(_bone, 0.10f, 0.01f, new(0, 0.42f, -0.98f), new(0, 0.32f, -1.25f), new(0, 0.14f, -1.42f));
                Face(_main, new(0, 0.92f, 0.50f), 0.46f);
                // The wings need a bone of their own, or they would move with the head that Face
                // has just chosen.
                On(Back, new(0, 1.1f, -0.1f));
                _s.Both(_ => _s.Horn(new(Color.Rgb(0xA9BFD2), 0.4f), 0.12f, 0.22f, new(0.16f, 1.20f, -0.05f), new(0.55f, 1.62f, -0.30f), new(0.95f, 1.78f, -0.55f)));
                break;
            case "dragon":
                // Black scales need light edges, or they would be a hole in the ground.
                Paint hide = new(Lifted(_main.Color).Mix(_main.Color, 0.75f), 0.35f), wing = new(_trim.Color.Light(0.12f), 0.1f);
                _s.Ball(hide, new(0, 0.72f, -0.20f), 0.50f, 0.52f, 0.62f, 10);
                _s.Ball(pale, new(0, 0.60f, 0.02f), 0.38f, 0.42f, 0.46f, 8);
                _s.Horn(hide, 0.28f, 0.03f, new(0, 0.55f, -0.60f), new(0.10f, 0.35f, -1.15f), new(-0.10f, 0.55f, -1.55f));
                On(Skull, new(0, 1.1f, 0.1f));
                _s.Ball(hide, new(0, 1.42f, 0.28f), 0.50f, 0.44f, 0.46f, 10);
                _s.Block(hide, new(0, 1.10f, 0.72f), 0.52f, 0.34f, 0.56f, 0.09f, 0.85f);
                _s.Both(_ => { Peeper(new(0.30f, 1.62f, 0.54f), 0.20f); _s.Horn(_bone, 0.13f, 0.02f, new(0.26f, 1.72f, 0.06f), new(0.42f, 2.02f, -0.14f), new(0.40f, 2.26f, -0.40f)); });
                // The muzzle ends at z 0.72 + 0.56 / 2 = 1.00, so this point lies just ahead of
                // it. Add it while Skull is current, before the wings choose other bones.
                _tips.Add((_s.Bone, _s.Here(new(0, 1.2f, 1.05f))));
                _s.Both(side =>
                {
                    On(side > 0 ? LeftArm : RightArm, new(0.3f, 1.05f, -0.4f));
                    using (_s.At(new(0.28f, 1.05f, -0.42f), yaw: 22)) _s.Plate(wing, 0.10f, 0.1f, 0.02f, new(0, -0.30f), new(0.50f, -0.20f), new(0.98f, 0.20f), new(0.82f, 0.80f), new(0, 0.26f));
                    _s.Horn(hide, 0.13f, 0.05f, new(0.26f, 1.16f, -0.40f), new(0.70f, 1.62f, -0.58f), new(1.06f, 1.84f, -0.74f));
                    On(side > 0 ? LeftLeg : RightLeg, new(0.3f, 0.4f, 0));
                    _s.Limb(low, new(0.30f, 0.42f, 0), new(0.36f, 0.10f, 0.16f), 0.18f, 0.15f, 6);
                });
                break;
            case "ghost":
                Paint veil = new(Color.Rgb(0xC9D6E6).Mix(_glow.Color, 0.12f), 0.1f);
                // The hem hangs to -0.55, below the ground of the figure, so it needs the lift of
                // a floating look. The negative Dz lets the lower rings trail behind.
                _s.Loft(veil, 14, new(-0.55f, 0.30f, 0.30f, 2, Fold: 0.25f, Dz: -0.45f), new(-0.10f, 0.62f, 0.58f, 2, Fold: 0.16f, Dz: -0.16f), new(0.60f, 0.60f, 0.54f), new(1.15f, 0.62f, 0.56f), new(1.62f, 0.46f, 0.44f), new(1.82f, 0.16f, 0.16f));
                _s.Both(side => { On(side > 0 ? LeftArm : RightArm, new(0.5f, 0.7f, 0.2f)); _s.Horn(veil, 0.22f, 0.07f, new(0.46f, 0.62f, 0.16f), new(0.82f, 0.66f, 0.48f), new(0.92f, 0.92f, 0.82f)); });
                // Only the eyes and the mouth follow the head; the veil stays on Root.
                On(Skull, new(0, 0.9f, 0));
                // The glow reaches z 0.61 and the dark socket 0.59. With less depth it would
                // vanish inside.
                _s.Both(_ => { _s.Ball(_dark, new(0.23f, 1.32f, 0.47f), 0.16f, 0.22f, 0.12f, 8); _s.Ball(_glow, new(0.23f, 1.32f, 0.57f), 0.07f, 0.08f, 0.04f, 6); });
                _s.Ball(_dark, new(0, 0.90f, 0.54f), 0.14f, 0.20f, 0.08f, 8);
                break;
            default: // a drone with one eye between two rotors
                _s.Ball(_main, new(0, 0.8f, 0), 0.62f, 0.52f, 0.62f, 12);
                // The band is 0.01 to 0.02 wider than the ball of 0.62, which keeps it visible
                // around the middle.
                _s.Loft(low, 12, new(0.68f, 0.63f, 0.63f), new(0.82f, 0.64f, 0.64f));
                On(Skull, new(0, 0.8f, 0.3f));
                Peeper(new(0, 0.92f, 0.52f), 0.32f);
                _s.Both(side =>
                {
                    On(side > 0 ? LeftArm : RightArm, new(0.6f, 0.9f, 0));
                    _s.Limb(_dark, new(0.4f, 0.90f, 0), new(0.78f, 1.26f, 0), 0.11f, 0.11f, 6);
                    _s.Loft(_dark, 12, new(1.24f, 0.42f, 0.42f, Dx: 0.84f), new(1.36f, 0.44f, 0.44f, Dx: 0.84f));
                });
                break;
        }
        // This takes the bone that is current after the switch, so it must come before the loop
        // below, which chooses others.
        if (_tips.Count == 0) _tips.Add((_s.Bone, _s.Here(new(0, 0.8f, 1))));
        // A pivot equal to default counts as not set, so those that a case has chosen are kept.
        // Root has had its own since the start.
        foreach (var bone in new[] { Chest, Skull, RightArm, LeftArm, RightLeg, LeftLeg, Back }) if (_pivots[bone] == default) On(bone, new(0, 0.8f, 0));
        _s.Both(side =>
        {
            // Sets the bone without On, which keeps the pivot that the leg already has.
            _s.Bone = side > 0 ? LeftLeg : RightLeg;
            // Each pair begins 0.42 behind the last but its feet are 0.58 apart, so the legs
            // spread: feet at z 0.50, -0.08 and -0.66.
            for (var i = 0; i < legs; i++) _s.Horn(_dark, 0.12f, 0.04f, new(0.55f, 0.50f, 0.36f - i * 0.42f), new(0.98f, 0.56f, 0.46f - i * 0.52f), new(1.14f, 0.02f, 0.50f - i * 0.58f));
        });
    }

    /// <summary>Builds the body of a creature in a pack on the board: a ball with a dark shell, two white eyes that are seen from all sides, and two fangs.</summary>
    private void Mite()
    {
        On(Chest, new(0, 0.5f, 0));
        // Skull is chosen last, so the whole body hangs on it, and Chest only gets a pivot.
        On(Skull, new(0, 0.5f, 0));
        Paint hide = new(Lifted(_main.Color), 0.2f), shell = hide with { Color = hide.Color.Dark(0.34f) };
        _s.Ball(hide, new(0, 0.50f, -0.04f), 0.44f, 0.40f, 0.48f, 12);
        // The shell tops out at 1.00 over the 0.90 of the hide, but ends at z 0.20 where the hide
        // goes on to 0.44. So it covers top and back and leaves the face free.
        _s.Ball(shell, new(0, 0.64f, -0.20f), 0.42f, 0.36f, 0.40f, 10);
        _s.Both(_ =>
        {
            _s.Ball(new(Color.Rgb(0xF6F0DC), 0, 0.5f), new(0.20f, 0.74f, 0.28f), 0.18f, 0.19f, 0.16f, 8);
            _s.Ball(_dark, new(0.19f, 0.76f, 0.40f), 0.10f, 0.11f, 0.07f, 6);
            _s.Horn(_bone, 0.09f, 0.01f, new(0.13f, 0.50f, 0.44f), new(0.10f, 0.26f, 0.58f));
        });
    }

    /// <summary>Builds a round head with two large eyes.</summary>
    private void Face(Paint paint, Vector3 at, float r)
    {
        // The pivot is one radius behind the centre, where the head meets the body, so the head
        // nods from the neck and does not spin in place. Skull stays current for the caller.
        On(Skull, at - new Vector3(0, 0, r));
        _s.Ball(paint, at, r, r * 0.88f, r * 0.9f, 10);
        // Offset and size both grow with r, so the eyes keep their place on a head of any size.
        _s.Both(_ => Peeper(at + new Vector3(0.50f, 0.50f, 0.58f) * r, r * 0.40f));
    }

    /// <summary>Builds a white eye that looks ahead, or the lamp of a machine.</summary>
    private void Peeper(Vector3 at, float r)
    {
        var isLamp = _look.Figure is "bug" or "drone";
        _s.Ball(isLamp ? _dark : new(Color.Rgb(0xF2EBD2), 0.2f, 0.25f), at, r, r, r, 8);
        // The pupil reaches 0.62 + 0.52 = 1.14 radii ahead, and so stands out of the ball by 0.14.
        _s.Ball(isLamp ? _glow : _dark, at + new Vector3(0, 0.10f, 0.62f) * r, r * 0.58f, r * 0.62f, r * 0.52f, 8);
        // The brow slopes down towards the nose, and Both mirrors it for the other eye. Lamps get
        // none.
        if (_look.IsMean && !isLamp) using (_s.At(at + new Vector3(0, 0.50f, 0.30f) * r, roll: 24)) _s.Block(_main with { Color = _main.Color.Dark(0.5f) }, default, r * 2.3f, r * 0.55f, r * 1.5f, r * 0.1f);
    }

    private void Tank()
    {
        On(Root, new(0, 0.4f, 0));
        Paint hull = new(_main.Color.Mix(Color.Rgb(0x6E6238), 0.55f), 0.3f), deck = new(hull.Color.Dark(0.3f), 0.2f);
        _s.Both(_ =>
        {
            _s.Block(_dark, new(0.74f, 0, 0), 0.46f, 0.66f, 2.3f, 0.14f);
            // The wheels are centred almost on the side of the track, which is at x 0.97, and
            // stand out of it to 1.04.
            for (var i = -1; i <= 1; i++) _s.Ball(_steel, new(0.96f, 0.32f, i * 0.68f), 0.08f, 0.24f, 0.24f, 8);
        });
        // Half the width is 0.58 and the tracks begin at 0.51, so the deck runs into them without
        // a gap.
        _s.Block(deck, new(0, 0.26f, 0), 1.16f, 0.56f, 2.0f, 0.08f);
        On(Chest, new(0, 0.8f, 0));
        _s.Loft(hull, 10, new(0.76f, 0.74f, 0.78f, 3), new(1.16f, 0.66f, 0.70f, 3), new(1.34f, 0.46f, 0.48f, 3));
        // The gun takes the place of the right arm, with its pivot inside the turret.
        On(RightArm, new(0, 1.05f, 0.4f));
        _s.Limb(_steel, new(0, 1.04f, 0.5f), new(0, 1.14f, 1.45f), 0.17f, 0.17f);
        _s.Limb(_trim, new(0, 1.14f, 1.42f), new(0, 1.16f, 1.66f), 0.24f, 0.24f);
        // Must be added while RightArm is current, so that the point follows the gun. It lies 0.14
        // beyond the end of the muzzle at 1.66.
        _tips.Add((_s.Bone, _s.Here(new(0, 1.18f, 1.8f))));
        On(Skull, new(0, 1.3f, -0.1f));
        using (_s.At(new(0, 1.72f, -0.10f), pitch: -LooksUp, scale: 1.35f)) Helmet();
        // These bones carry no shapes here, but still get a pivot. A part added below would hang
        // on Back.
        foreach (var bone in new[] { LeftArm, RightLeg, LeftLeg, Back }) On(bone, new(0, 0.4f, 0));
    }
}
