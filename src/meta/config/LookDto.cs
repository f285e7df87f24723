namespace KalnMeta;

// Their words are those of the pictures that the client makes; ./play content names what does not exist.

/// <summary>What an ability or a trait looks like, as far as it is not plain.</summary>
public class LookDto
{
    /// <summary>The sign on its button, then what is particular about it: another colour than its element's, "more" or "less", or the rarity that its frame shows.</summary>
    public string? icon;
    /// <summary>Its colours. Without one they are those of whoever uses it.</summary>
    public string? element;
    /// <summary>What it strikes with; none for bare light.</summary>
    public string? thing;
    /// <summary>What its further strikes come with, where each has a thing of its own: "saw, flame".</summary>
    public string? next;
    /// <summary>What stands beside whoever makes ready, and reminds others of the ability, where that is something else.</summary>
    public string? sign;
    /// <summary>How it strikes, unless from hand or weapon.</summary>
    public string? way;
    /// <summary>Without one it sounds like its element.</summary>
    public string? sound;
    /// <summary>The colour, or the thing and its colour, that is seen when the ability changes a blow.</summary>
    public string? blow;
}

public class EffectLookDto : LookDto
{
    /// <summary>The ability that it comes from, and looks like in all that is not said here but its colours.</summary>
    public string? of;
    /// <summary>What comes over whoever gets it, and the colour of that: "web Steel". A colour alone is bare light.</summary>
    public string? seen;
    /// <summary>What it strikes others with, and the colour of that, where its thing only reminds of it.</summary>
    public string? strikes;
    /// <summary>The sign on whoever has it. Without one he is stronger or weaker.</summary>
    public string? state;
    /// <summary>Whoever stands there will be struck.</summary>
    public bool threat;
}

/// <summary>What is particular about a unit's figure. All else follows from what it is and does.</summary>
public class UnitLookDto
{
    public string? plan;
    public string? weapon;
    public string? trade;
    public string? oddity;
    /// <summary>What its usual attack comes with, and the colour of that, where it is no weapon: "tendril Blood".</summary>
    public string? strikes;
    /// <summary>A thing in place of a body.</summary>
    public string? figure;
    public float? size;
    public bool shield;
    public bool boss;
    public bool ghost;
    /// <summary>From 0 to 39: cape, banner, halo and the tone of the shoulders, by which those of one people are told apart.</summary>
    public int? crest;
    /// <summary>Two in place of the people's: "E0382C 8A1C1C".</summary>
    public string? colours;
}
