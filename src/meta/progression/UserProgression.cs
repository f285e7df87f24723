namespace KalnMeta;

public partial class UserProgression;
