using System.Globalization;

// Texts are hashed and compared between machines, whatever the environment says of languages.
CultureInfo.CurrentCulture = CultureInfo.CurrentUICulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
return Kaln.CommandLine.Run(args);
